using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class TreasureBeach
    {
        public static string TierTitleTerm(int tierIndex) => $"TreasureBeach/Tier_{tierIndex + 1}_Title";
        public static void BattleTitle(Localize label, int battleIndex) => label.Show("TreasureBeach/Battle_Title", ("INDEX", battleIndex + 1));
        public static void TreasureBeach_ProgressBar_Text(Localize label, int currentProgress, int maxProgress) =>
            label.Show("UI/TreasureBeach_ProgressBar_Text", ("CURRENT", Numbers.Write(currentProgress)), ("MAX", Numbers.Write(maxProgress)));
    }
}
