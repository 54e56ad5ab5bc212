#pragma once

struct DebugPage;

DebugPage BuildPage();
DebugPage CurrencyPage();
DebugPage GameSwitcherPage();
DebugPage NotificationsPage();
DebugPage UserDataPage();
