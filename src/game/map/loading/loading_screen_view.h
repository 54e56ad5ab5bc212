// Covers the game with clouds while a map loads. Its panel shows the progress of a download, and offers to retry or go
// home after a failure.
#pragma once

#include <vector>

#include "base/tasks/task.h"
#include "ui/views/ui_view.h"

class TrovaraLoadingScreenView : public UiView {
public:
    void Describe(Names& names) override;
    void OnFrame() override;

private:
    void OnLinked() override;
    void Come();
    void Go();
    void MoveClouds(float nearness);
    void ShowPanel(bool isShown);
    Task<> TellWhy(Scope& question);
    void TryAgain();
    void GoHome();

    Value<float> Progress, Downloaded;
    Value<std::string> DownloadedSize, Trouble;
    Value<bool> HasFailed;
    Widget Clouds, Panel;
    std::vector<Vec2> cloudPlaces;  // their positions in the template
    bool isDownloading = false;     // stays true after a failure, for the retry
    bool isPanelShown = false;
    Scope motion{"motion"};  // the current animation of the screen and its clouds
    Scope panelMotion{"panel"};
    Scope question{"is the device online"};  // the connection check after a failed download
};
