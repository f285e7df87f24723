using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The battle tab opens at the page that was there last
public sealed partial class KalnNavigation
{
    // These values lie in the preferences of players.
    public const string KALN_BATTLE_SCREEN_KEY = "kaln.screens.battle.current";
    public const string KALN_BATTLE_SCREEN_CAMPAIGN = "campaign";
    public const string KALN_BATTLE_SCREEN_MIRROR_CAMPAIGN = "mirrorCampaign";
    public const string KALN_BATTLE_SCREEN_ELITE_CAMPAIGN = "eliteCampaign";
    public const string KALN_BATTLE_SCREEN_ELITE_MIRROR_CAMPAIGN = "EliteMirrorCampaign";
    public const string KALN_BATTLE_SCREEN_GAMEMODES = "gamemodes";
    public const string KALN_BATTLE_SCREEN_PVP = "pvp";
    public const string KALN_BATTLE_SCREEN_WAVES = "waves";
    public const string KALN_BATTLE_SCREEN_GUILD_BOSS = "guildboss";
    public const string KALN_BATTLE_SCREEN_TREASURE_BEACH = "treasurebeach";
    public const string KALN_BATTLE_SCREEN_SAND_BOX = "sandbox";
    public const string KALN_BATTLE_SCREEN_SAND_BOX_AUTOMATED = "sandbox_automated";
    public const string KALN_BATTLE_SCREEN_SAND_BOX_REPLAYS = "sandbox_replays";
    public const string KALN_BATTLE_SCREEN_HERO_RELEASE_EVENT = "herorelease";
    public const string KALN_BATTLE_SCREEN_LEGENDARY_EVENT = "legendaryEvent";
    public const string KALN_BATTLE_SCREEN_SEASONAL_EVENT = "seasonalEvent";
    public const string KALN_BATTLE_SCREEN_LINEAR_HERO_EVENT = "linearHeroEvent";
    public const string KALN_BATTLE_SCREEN_SYNC_PVP_SANDBOX = "syncPvpSandbox";
    public const string KALN_BATTLE_SCREEN_SYNC_PVP_EVENT = "syncPvpEvent";
    public const string KALN_BATTLE_SCREEN_GUILD_WARS = "guildWars";
    public const string KALN_BATTLE_SCREEN_MACHINES_OF_WAR_EVENT = "machinesOfWarEvent";
    public const string KALN_BATTLE_SCREEN_CAMPAIGN_EVENT = "campaignEvent";

    /// <summary>From these a tap on the battle tab leads to all modes.</summary>
    private static readonly HashSet<ScreenType> _battleScreens =
    [
        ScreenType.BattleGameModes, ScreenType.BattleCampaign, ScreenType.Pvp, ScreenType.Waves, ScreenType.GuildBoss,
        ScreenType.TreasureBeach, ScreenType.HeroReleaseEvent, ScreenType.LinearHeroEvent, ScreenType.SyncPvpEvent,
        ScreenType.BattlePass, ScreenType.LegendaryEvent, ScreenType.SeasonalEvent, ScreenType.GuildWars, ScreenType.MachinesOfWarEvent, ScreenType.CampaignEvent,
    ];

    /// <param name="loadingMeta">The menus have just come up after a battle.</param>
    public void ToBattle(bool isPlayerAction, bool loadingMeta)
    {
        if (isPlayerAction && _battleScreens.Contains(_currentScreen)) ToGameModes();
        else switch (Preferences.Get(KALN_BATTLE_SCREEN_KEY) ?? KALN_BATTLE_SCREEN_CAMPAIGN)
        {
            case KALN_BATTLE_SCREEN_CAMPAIGN: ToCampaign(CampaignType.Standard); break;
            case KALN_BATTLE_SCREEN_MIRROR_CAMPAIGN: ToCampaign(CampaignType.Mirror); break;
            case KALN_BATTLE_SCREEN_ELITE_CAMPAIGN: ToCampaign(CampaignType.Elite); break;
            case KALN_BATTLE_SCREEN_ELITE_MIRROR_CAMPAIGN: ToCampaign(CampaignType.EliteMirror); break;
            case KALN_BATTLE_SCREEN_PVP: ToPvp(false); break;
            case KALN_BATTLE_SCREEN_WAVES: ToWaves(WhereToFindSource.DidNotComeFromWhereToFind, null); break;
            case KALN_BATTLE_SCREEN_GUILD_BOSS: ToGuildBoss(false); break;
            case KALN_BATTLE_SCREEN_TREASURE_BEACH: ToTreasureBeach(WhereToFindSource.DidNotComeFromWhereToFind, null); break;
            // Battles that begin there lead back there by themselves.
            case KALN_BATTLE_SCREEN_SAND_BOX when !loadingMeta: menus.viewCommandExecutor.ToSandboxBattles(isPlayerAction); break;
            case KALN_BATTLE_SCREEN_SAND_BOX_AUTOMATED when !loadingMeta: menus.viewCommandExecutor.ToSandboxAutomated(isPlayerAction); break;
            case KALN_BATTLE_SCREEN_SAND_BOX_REPLAYS when !loadingMeta: menus.viewCommandExecutor.ToSandboxReplays(isPlayerAction); break;
            case KALN_BATTLE_SCREEN_HERO_RELEASE_EVENT: ToHeroReleaseEvent(false); break;
            case KALN_BATTLE_SCREEN_LEGENDARY_EVENT: ToLegendaryEvent(); break;
            case KALN_BATTLE_SCREEN_SEASONAL_EVENT: ShowSeasonalEventScreenAndHideOthers(); break;
            case KALN_BATTLE_SCREEN_LINEAR_HERO_EVENT: ToLinearHeroEvent(); break;
            case KALN_BATTLE_SCREEN_SYNC_PVP_EVENT: ToSyncPvpEvent(); break;
            case KALN_BATTLE_SCREEN_GUILD_WARS: ToGuildWars(new(false, null, null, loadingMeta)); break;
            case KALN_BATTLE_SCREEN_MACHINES_OF_WAR_EVENT: ToMachinesOfWarEvent(); break;
            case KALN_BATTLE_SCREEN_CAMPAIGN_EVENT: ToCampaignEvent(null); break;
            default: ToGameModes(); break;
        }
    }

    public void ToGameModes()
    {
        SaveGameModesAsLastOpenBattleTabScreen();
        if (ShowScreenAndHideOthers(ScreenType.BattleGameModes)) ShowFlowActions(false);
    }

    public void ToCampaign(CampaignType campaignType, string? campaignId = null, CampaignAddress? displayedBattle = null)
    {
        switch (campaignType)
        {
            case CampaignType.Standard: SaveCampaignAsLastOpenBattleTabScreen(); break;
            case CampaignType.Elite: Remember(KALN_BATTLE_SCREEN_ELITE_CAMPAIGN); break;
            case CampaignType.Mirror: Remember(KALN_BATTLE_SCREEN_MIRROR_CAMPAIGN); break;
            case CampaignType.EliteMirror: Remember(KALN_BATTLE_SCREEN_ELITE_MIRROR_CAMPAIGN); break;
            default: break;
        }
        ShowScreenAndHideOthers(ScreenType.BattleCampaign, new CampaignPlace(campaignType, campaignId, displayedBattle));
    }

    public void ToPvp(bool forceShowLeaderboardTab)
    {
        SavePvpAsLastOpenBattleTabScreen();
        ShowScreenAndHideOthers(ScreenType.Pvp, new RankingPlace(forceShowLeaderboardTab));
    }

    public void ToWaves(WhereToFindSource source, int? trackIndex) => Open(KALN_BATTLE_SCREEN_WAVES, ScreenType.Waves, new TrackPlace(source, trackIndex));
    public void ToTreasureBeach(WhereToFindSource source, int? trackIndex) => Open(KALN_BATTLE_SCREEN_TREASURE_BEACH, ScreenType.TreasureBeach, new TrackPlace(source, trackIndex));
    public void ToGuildBoss(bool forceShowLeaderboardTab) => Open(KALN_BATTLE_SCREEN_GUILD_BOSS, ScreenType.GuildBoss, new RankingPlace(forceShowLeaderboardTab));
    public void ToGuildWars(GuildWarPlace place) => Open(KALN_BATTLE_SCREEN_GUILD_WARS, ScreenType.GuildWars, place);

    public void ToHeroReleaseEvent(bool forceShowLeaderboardTab) => Open(LiveEventFace.HeroRelease, KALN_BATTLE_SCREEN_HERO_RELEASE_EVENT, new RankingPlace(forceShowLeaderboardTab));
    public void ToCampaignEvent(CampaignEventBattleLocation? location) => Open(LiveEventFace.Campaign, KALN_BATTLE_SCREEN_CAMPAIGN_EVENT, new CampaignEventPlace(location));
    public void ToLegendaryEvent() => Open<object?>(LiveEventFace.Legendary, KALN_BATTLE_SCREEN_LEGENDARY_EVENT, null);
    public void ToLinearHeroEvent() => Open<object?>(LiveEventFace.LinearHero, KALN_BATTLE_SCREEN_LINEAR_HERO_EVENT, null);
    public void ToMachinesOfWarEvent() => Open<object?>(LiveEventFace.MachinesOfWar, KALN_BATTLE_SCREEN_MACHINES_OF_WAR_EVENT, null);
    public void ShowSeasonalEventScreenAndHideOthers() => Open<object?>(LiveEventFace.Season, KALN_BATTLE_SCREEN_SEASONAL_EVENT, null);

    public void ToSyncPvpEvent()
    {
        if (menus.Player.SyncPvpProgression.TryGetVisibleLiveEvent(out _, out _, out _)) Open<object?>(KALN_BATTLE_SCREEN_SYNC_PVP_EVENT, ScreenType.SyncPvpEvent, null);
        else ToGameModes();
    }

    // The tools of developers are scenes of their own.
    public void SaveSandboxAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SAND_BOX);
    public void SaveSandboxAutomatedAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SAND_BOX_AUTOMATED);
    public void SaveSandboxReplaysAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SAND_BOX_REPLAYS);
    public void SaveSyncPvpSandboxAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SYNC_PVP_SANDBOX);

    // A tutorial chooses the page that comes next.
    public void SaveCampaignAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_CAMPAIGN);
    public void SaveGameModesAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_GAMEMODES);
    public void SavePvpAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_PVP);

    private static void Remember(string screen) => Preferences.Set(KALN_BATTLE_SCREEN_KEY, screen);

    /// <summary>Events are over some day: all modes take their place then.</summary>
    private void Open<T>(LiveEventFace face, string remembered, T place)
    {
        if (face.CanEnter(menus.Player)) Open(remembered, face.Screen, place);
        else ToGameModes();
    }

    private void Open<T>(string remembered, ScreenType screen, T place)
    {
        Remember(remembered);
        ShowScreenAndHideOthers(screen, place);
    }
}
