// The Daily page: the way to the gift, a month with its picture and milestones, and a card for each of its days.
#pragma once

class Registry;

void RegisterCalendar(Registry& registry);
