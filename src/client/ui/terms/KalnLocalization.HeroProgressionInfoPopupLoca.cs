/*
 * Fills labels of the hero progression popup with a percentage gain or a maximum level, inserting
 * each number unchanged and unchecked.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class HeroProgressionInfoPopupLoca
    {
        public static void PctGain(Localize label, int pct) => label.Show("UI/HeroProgressionInfoPopup_PctGain", ("PCT", pct));
        public static void MaxXpLevel(Localize label, int maxLevel) => label.Show("UI/HeroProgressionInfoPopup_MaxLevel", ("LEVEL", maxLevel));
    }
}
