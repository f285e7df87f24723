using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class GuildBoss
    {
        public static void GuildBoss_BattleEndScreen_Replay_Problem_Title(Localize label) => label.Show("UI/GuildBoss_BattleEndScreen_Replay_Problem_Headline");
        public static void GuildBoss_BattleEndScreen_Replay_Problem_Description(Localize label) => label.Show("UI/GuildBoss_BattleEndScreen_Replay_Problem");
        public static void GuildBossButton_SeasonEnded(Localize label) => label.Show("UI/GuildsScreen_GuildBossButton_SeasonEnded");
        public static void BattleStartButton_WaitingForLoadBattleCallback(Localize label) => label.Show("UI/GuildsScreen_Chat_Offline_Text");
        public static string GuildBossBattleEndTitleTerm(int damageTableIndex) => $"UI/GuildBossBattleEndScreen_Title_{damageTableIndex + 1}";
        public static void GuildBossBattleBriefingPopup_Contribution_AmountOfBattles(Localize label, int amountOfBattles) =>
            label.Show("UI/GuildBoss_BattlePreviewPopup_Contributors_AmountOfBattles", ("AMOUNT_OF_BATTLES", amountOfBattles));
        public static void GuildBossBattleBriefingPopup_BombButtonDamageRange(Localize label, int bombMinDamage, int bombMaxDamage) =>
            label.Show("UI/GuildBossBattleBriefingPopup_BombButton_Damage_Range", ("BOMB_MIN_DAMAGE", Numbers.Write(bombMinDamage)), ("BOMB_MAX_DAMAGE", Numbers.Write(bombMaxDamage)));
        public static void GuildBossGameModeSeasonEnding(Localize label, int season) =>
            label.Show("UI/GameMode_Screen_GuildBoss_SeasonEndingTitle", ("SEASON", season));
        public static void GuildBossGameModeSeasonEnded(Localize label, int season) =>
            label.Show("UI/GameMode_Screen_GuildBoss_SeasonEnded", ("SEASON", season));
        public static void GuildBossGameModeNextSeasonStartingSoon(Localize label, string formattedTime) =>
            label.Show("UI/GameMode_Screen_GuildBoss_SeasonStarting_NextSeasonTimer", ("TIME_LEFT", formattedTime));
    }
}
