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
        public static void GuildBossBattleBriefingPopup_BombButtonDamageRange(Localize label, int bombMinDamage, int bombMaxDamage) =>
            label.Show("UI/GuildBossBattleBriefingPopup_BombButton_Damage_Range", ("BOMB_MIN_DAMAGE", Numbers.Write(bombMinDamage)), ("BOMB_MAX_DAMAGE", Numbers.Write(bombMaxDamage)));
    }
}
