// One month of the calendar of daily challenges.
#pragma once

struct DailyEventMonthData {
    int Year = 0;
    int Month = 0;  // 1 to 12
};
