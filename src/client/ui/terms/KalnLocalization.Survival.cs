using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Survival
    {
        public static void Draft_CTA(Localize label) => label.Show("UI/Survival_Draft_CTA");
        public static void RarityUp_Name(Localize label, Rarity rarity) =>
            label.Show("UI/Survival_RarityUp_Name", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        public static void WaveTitle(Localize label, int waveIndex) => label.Show("UI/Survival_Wave_Info", ("WAVE", waveIndex + 1));
        public static string MedalTerm(Medal medal) => $"UnitDetails/ColouredMedalName_{medal}";
    }
}
