// Lets a thing of the world show a text, centred on its position and in the player's language:
//
//   "WorldLabel": {"LocalizeTextKey": "Start.Motto"}
#pragma once

class Templates;

void AddWorldLabel(Templates& templates);
