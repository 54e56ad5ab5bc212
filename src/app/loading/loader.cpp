#include "app/loading/loader.h"

Loading::~Loading() {
    Life.End();
    while (!services.empty()) services.pop_back();  // the newest first, as they may use the others
}
