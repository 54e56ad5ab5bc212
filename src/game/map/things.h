// The components of things on the map, as content/things names them.
#pragma once

class Templates;

void AddMapThings(Templates& templates);
