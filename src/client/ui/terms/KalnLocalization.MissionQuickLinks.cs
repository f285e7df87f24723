using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class MissionQuickLinks
    {
        public static void PlayGuildBossLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_guildBoss_title");
            description.Show("MissionQuickLinks/link_guildBoss_description");
        }
        public static void PlayWavesLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_waves_title");
            description.Show("MissionQuickLinks/link_waves_description");
        }
        public static void PlayTreasureBeachLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_treasureBeach_title");
            description.Show("MissionQuickLinks/link_treasureBeach_description");
        }
        public static void PlayPvpLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_arenaPvP_title");
            description.Show("MissionQuickLinks/link_arenaPvP_description");
        }
        public static void SyncPvpEventLocation(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_syncPvp_title");
            description.Show("MissionQuickLinks/link_syncPvp_description");
        }
        public static void HeroDetailScreenOverview(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_characterScreen_title");
            description.Show("MissionQuickLinks/link_characterScreen_description");
        }
        public static void GuildScreen(Localize title, Localize description)
        {
            title.Show("MissionQuickLinks/link_guildScreen_title");
            description.Show("MissionQuickLinks/link_guildScreen_description");
        }
    }
}
