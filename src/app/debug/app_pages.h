/*
 * Declares the makers of the debug panel's pages, sharing one signature.
 */
#pragma once

struct DebugPage;

DebugPage BuildPage();
DebugPage CurrencyPage();
DebugPage DownloadsPage();
DebugPage GameSwitcherCheats();
DebugPage NotificationsCheats();
DebugPage UserDataCheats();
