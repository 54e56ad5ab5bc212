// What the player has brought in so far, in US dollars. The totals are saved and only grow.
#pragma once

class LtvManager {
public:
    LtvManager();

    float LifeTimeRevenue() const;  // from ads
    float IapLifetimeRevenue() const;
    int ConversionValue() const;  // -1 until one is set
    bool IsBuyer() const { return isBuyer; }

    void UpdateRevenue(float revenue);     // of one impression; also checks the milestones and the event rules
    void UpdateIAPRevenue(float revenue);  // a purchase for 0 makes a buyer for this run only
    void UpdateConversionValue(int value);

private:
    bool isBuyer;
};
