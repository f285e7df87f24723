using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Waves
    {
        public static void Battle_WaveUnitDeployment_Title(Localize label) => label.Show("UI/Battle_WaveUnitDeployment_Title");
        public static void TierTitle(Localize label, int tierIndex) => label.Show(TierTitleTerm(tierIndex));
        public static string TierTitleTerm(int tierIndex) => $"Waves/Tier_{tierIndex + 1}_Title";
        public static void BattleTitle(Localize label, int battleIndex) => label.Show(BattleTitleTerm(battleIndex));
        public static string BattleTitleTerm(int battleIndex) => $"Waves/Battle_{battleIndex + 1}_Title";
        public static void WaveTitle(Localize label, int waveIndex) => label.Show("UI/WavesGameMode_Wave", ("INDEX", waveIndex + 1));
    }
}
