#pragma once

struct FlowConfig;

// Whether the popup of a new area offers to stay. New players must go to the new area; experienced ones need not.
bool IsStayButtonOnAreaUnlockPopupEnabled(const FlowConfig& config);
