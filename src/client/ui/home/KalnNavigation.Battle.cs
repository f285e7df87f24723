/*
 * Opens the pages of the battle tab and decides which one a tap on the tab shows. ToBattle turns a
 * screen value, passed in or read from the preferences, into a call of one of the To methods,
 * which lead to ShowScreenAndHideOthers, or into a sandbox scene. Once a page has been found
 * there, its action in _remember writes its value under the one preference key, so that the next
 * tap returns to it; ToCampaign stores its value itself beforehand. Events go through Open, which
 * falls back to game modes, as ToBattle does for values that match no case.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The battle tab, which opens the page that was open there last
public sealed partial class KalnNavigation
{
    // These values are stored on players' devices and must not change.
    public const string KALN_BATTLE_SCREEN_KEY = "kaln.screens.battle.current";
    /// <summary>
    /// Also the value that ToBattle assumes when nothing has been stored yet.
    /// </summary>
    public const string KALN_BATTLE_SCREEN_CAMPAIGN = "campaign";
    public const string KALN_BATTLE_SCREEN_MIRROR_CAMPAIGN = "mirrorCampaign";
    public const string KALN_BATTLE_SCREEN_ELITE_CAMPAIGN = "eliteCampaign";
    /// <summary>
    /// Begins with a capital letter, unlike the other values. The switch in ToBattle compares
    /// exactly, so a changed spelling would send players with the stored value to game modes.
    /// </summary>
    public const string KALN_BATTLE_SCREEN_ELITE_MIRROR_CAMPAIGN = "EliteMirrorCampaign";
    /// <summary>
    /// Has no case of its own in ToBattle, but reaches its page through the default.
    /// </summary>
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

    /// <summary>On these pages a tap on the battle tab leads to all game modes.</summary>
    private static readonly HashSet<ScreenType> _battleScreens =
    [
        ScreenType.BattleGameModes, ScreenType.BattleCampaign, ScreenType.Pvp, ScreenType.Waves, ScreenType.GuildBoss,
        ScreenType.TreasureBeach, ScreenType.HeroReleaseEvent, ScreenType.LinearHeroEvent, ScreenType.SyncPvpEvent,
        ScreenType.BattlePass, ScreenType.LegendaryEvent, ScreenType.SeasonalEvent, ScreenType.GuildWars, ScreenType.MachinesOfWarEvent, ScreenType.CampaignEvent,
    ];

    /// <summary>Stores the opened page for the battle tab. Maps store their campaign themselves.</summary>
    private static readonly Dictionary<ScreenType, Action<KalnNavigation>> _remember = new()
    {
        [ScreenType.BattleGameModes] = it => it.SaveGameModesAsLastOpenBattleTabScreen(), [ScreenType.Pvp] = it => it.SavePvpAsLastOpenBattleTabScreen(),
        [ScreenType.Waves] = it => it.SaveWavesAsLastOpenBattleTabScreen(), [ScreenType.GuildBoss] = it => it.SaveGuildBossAsLastOpenBattleTabScreen(),
        [ScreenType.TreasureBeach] = it => it.SaveTreasureBeachAsLastOpenBattleTabScreen(), [ScreenType.GuildWars] = it => it.SaveGuildWarsAsLastOpenBattleTabScreen(),
        [ScreenType.HeroReleaseEvent] = it => it.SaveHeroReleaseEventAsLastOpenBattleTabScreen(), [ScreenType.LegendaryEvent] = it => it.SaveLegendaryEventAsLastOpenBattleTabScreen(),
        [ScreenType.SeasonalEvent] = it => it.SaveSeasonalEventAsLastOpenBattleTabScreen(), [ScreenType.LinearHeroEvent] = it => it.SaveLinearHeroEventAsLastOpenBattleTabScreen(),
        [ScreenType.SyncPvpEvent] = it => it.SaveSyncPvpEventAsLastOpenBattleTabScreen(), [ScreenType.MachinesOfWarEvent] = it => it.SaveMachinesOfWarAsLastOpenBattleTabScreen(),
        [ScreenType.CampaignEvent] = it => it.SaveCampaignEventAsLastOpenBattleTabScreen(),
    };

    /// <param name="loadingMeta">Whether the menus have just been loaded after a battle.</param>
    /// <param name="battleScreen">One of the values above; null for the page that was open last.</param>
    public void ToBattle(bool isPlayerAction, bool loadingMeta, string? battleScreen = null)
    {
        // A tap by the player on one of these pages wins over everything else, even over a given
        // battleScreen. Otherwise the argument comes first, then the stored value, then the
        // standard campaign. For example, a tap on the home screen with "waves" stored opens the
        // waves, and a second tap from there opens game modes.
        if (isPlayerAction && _battleScreens.Contains(_currentScreen)) ToGameModes();
        else switch (battleScreen ?? Preferences.Get(KALN_BATTLE_SCREEN_KEY) ?? KALN_BATTLE_SCREEN_CAMPAIGN)
        {
            case KALN_BATTLE_SCREEN_CAMPAIGN: ToCampaign(CampaignType.Standard); break;
            case KALN_BATTLE_SCREEN_MIRROR_CAMPAIGN: ToCampaign(CampaignType.Mirror); break;
            case KALN_BATTLE_SCREEN_ELITE_CAMPAIGN: ToCampaign(CampaignType.Elite); break;
            case KALN_BATTLE_SCREEN_ELITE_MIRROR_CAMPAIGN: ToCampaign(CampaignType.EliteMirror); break;
            case KALN_BATTLE_SCREEN_PVP: ToPvp(false); break;
            case KALN_BATTLE_SCREEN_WAVES: ToWaves(WhereToFindSource.DidNotComeFromWhereToFind, null); break;
            case KALN_BATTLE_SCREEN_GUILD_BOSS: ToGuildBoss(false); break;
            case KALN_BATTLE_SCREEN_TREASURE_BEACH: ToTreasureBeach(WhereToFindSource.DidNotComeFromWhereToFind, null); break;
            // After a test battle these scenes open by themselves.
            case KALN_BATTLE_SCREEN_SAND_BOX when !loadingMeta: menus.viewCommandExecutor.ToSandboxBattles(isPlayerAction); break;
            // When loadingMeta is true the guard fails and the default opens game modes, which
            // also replaces the stored sandbox value by "gamemodes".
            case KALN_BATTLE_SCREEN_SAND_BOX_AUTOMATED when !loadingMeta: menus.viewCommandExecutor.ToSandboxAutomated(isPlayerAction); break;
            case KALN_BATTLE_SCREEN_SAND_BOX_REPLAYS when !loadingMeta: menus.viewCommandExecutor.ToSandboxReplays(isPlayerAction); break;
            case KALN_BATTLE_SCREEN_HERO_RELEASE_EVENT: ToHeroReleaseEvent(false); break;
            case KALN_BATTLE_SCREEN_LEGENDARY_EVENT: ToLegendaryEvent(); break;
            case KALN_BATTLE_SCREEN_SEASONAL_EVENT: ShowSeasonalEventScreenAndHideOthers(); break;
            case KALN_BATTLE_SCREEN_LINEAR_HERO_EVENT: ToLinearHeroEvent(); break;
            case KALN_BATTLE_SCREEN_SYNC_PVP_EVENT: ToSyncPvpEvent(); break;
            // Hands loadingMeta on within the place, so that the page can tell an opening after a
            // battle from a tap.
            case KALN_BATTLE_SCREEN_GUILD_WARS: ToGuildWars(new(false, null, null, loadingMeta)); break;
            case KALN_BATTLE_SCREEN_MACHINES_OF_WAR_EVENT: ToMachinesOfWarEvent(); break;
            case KALN_BATTLE_SCREEN_CAMPAIGN_EVENT: ToCampaignEvent(null); break;
            // Takes "gamemodes", values without a case, and sandbox values whose guard has failed,
            // so that an unknown stored text still leads to a page.
            default: ToGameModes(); break;
        }
    }

    /// <summary>
    /// Also the fallback for events that can't be entered. Opening the page stores "gamemodes", so
    /// the tab stays here until another page is remembered.
    /// </summary>
    public void ToGameModes()
    {
        // Waiting popups are checked only if the page has opened, which fails during a battle or
        // when the page does not exist. Unlike on the home screen, they are checked without a
        // player's action too, and false leaves out the power level sequence.
        if (ShowScreenAndHideOthers(ScreenType.BattleGameModes)) ShowFlowActions(false);
    }

    /// <summary>
    /// The four campaign types share one screen type, so _remember, which is keyed by screen type,
    /// could not tell them apart. The value is therefore stored here, before the page is shown, and
    /// stays stored even if the page does not open.
    /// </summary>
    public void ToCampaign(CampaignType campaignType, string? campaignId = null, CampaignAddress? displayedBattle = null)
    {
        switch (campaignType)
        {
            case CampaignType.Standard: SaveCampaignAsLastOpenBattleTabScreen(); break;
            case CampaignType.Elite: SaveEliteCampaignAsLastOpenBattleTabScreen(); break;
            case CampaignType.Mirror: SaveMirrorCampaignAsLastOpenBattleTabScreen(); break;
            case CampaignType.EliteMirror: SaveEliteMirrorCampaignAsLastOpenBattleTabScreen(); break;
            // Another type leaves the stored value as it is, but its map is still opened below.
            default: break;
        }
        ShowScreenAndHideOthers(ScreenType.BattleCampaign, new CampaignPlace(campaignType, campaignId, displayedBattle));
    }

    /// <summary>
    /// The type of the place decides which IOpensAt interface is looked for on the page. A page
    /// that does not implement it for RankingPlace is shown without being told the place, and no
    /// error appears, so both sides must change together.
    /// </summary>
    public void ToPvp(bool forceShowLeaderboardTab) => ShowScreenAndHideOthers(ScreenType.Pvp, new RankingPlace(forceShowLeaderboardTab));
    /// <summary>
    /// The tab passes a null trackIndex, so that no certain track is asked for.
    /// </summary>
    public void ToWaves(WhereToFindSource source, int? trackIndex) => ShowScreenAndHideOthers(ScreenType.Waves, new TrackPlace(source, trackIndex));
    public void ToTreasureBeach(WhereToFindSource source, int? trackIndex) => ShowScreenAndHideOthers(ScreenType.TreasureBeach, new TrackPlace(source, trackIndex));
    public void ToGuildBoss(bool forceShowLeaderboardTab) => ShowScreenAndHideOthers(ScreenType.GuildBoss, new RankingPlace(forceShowLeaderboardTab));
    public void ToGuildWars(GuildWarPlace place) => ShowScreenAndHideOthers(ScreenType.GuildWars, place);

    public void ToHeroReleaseEvent(bool forceShowLeaderboardTab) => Open(LiveEventFace.HeroRelease, new RankingPlace(forceShowLeaderboardTab));
    /// <summary>
    /// A null location is still wrapped in a place, so the page's OpenAt is called, unlike for the
    /// events below that pass no place at all.
    /// </summary>
    public void ToCampaignEvent(CampaignEventBattleLocation? location) => Open(LiveEventFace.Campaign, new CampaignEventPlace(location));
    /// <summary>
    /// With object as the type, a page that opens at a more specific place does not match the
    /// interface, so it is shown without a call of OpenAt.
    /// </summary>
    public void ToLegendaryEvent() => Open<object?>(LiveEventFace.Legendary, null);
    public void ToLinearHeroEvent() => Open<object?>(LiveEventFace.LinearHero, null);
    public void ToMachinesOfWarEvent()
    {
        Open<object?>(LiveEventFace.MachinesOfWar, null);
        // The event is over, so that no map will show the changes of its last battle.
        menus.MachinesOfWarMap.ResetBeforeBattleData();
    }

    /// <summary>
    /// Despite its name this can end on game modes, as Open checks first whether the player can
    /// enter the event.
    /// </summary>
    public void ShowSeasonalEventScreenAndHideOthers() => Open<object?>(LiveEventFace.Season, null);

    public void ToSyncPvpEvent() => Open<object?>(LiveEventFace.LiveMatches, null);

    // Lets a tutorial choose the page that the tab opens next.
    public void SaveCampaignAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_CAMPAIGN);
    public void SaveMirrorCampaignAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_MIRROR_CAMPAIGN);
    public void SaveEliteCampaignAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_ELITE_CAMPAIGN);
    public void SaveEliteMirrorCampaignAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_ELITE_MIRROR_CAMPAIGN);
    /// <summary>
    /// Runs through _remember whenever game modes open, including as the fallback for an event,
    /// whose stored value is then lost.
    /// </summary>
    public void SaveGameModesAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_GAMEMODES);
    public void SavePvpAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_PVP);
    public void SaveWavesAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_WAVES);
    public void SaveGuildBossAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_GUILD_BOSS);
    public void SaveTreasureBeachAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_TREASURE_BEACH);
    public void SaveHeroReleaseEventAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_HERO_RELEASE_EVENT);
    public void SaveLegendaryEventAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_LEGENDARY_EVENT);
    public void SaveSeasonalEventAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SEASONAL_EVENT);
    public void SaveLinearHeroEventAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_LINEAR_HERO_EVENT);
    public void SaveSyncPvpEventAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SYNC_PVP_EVENT);
    public void SaveGuildWarsAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_GUILD_WARS);
    public void SaveMachinesOfWarAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_MACHINES_OF_WAR_EVENT);
    public void SaveCampaignEventAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_CAMPAIGN_EVENT);

    // The developers' tools are scenes of their own, which store themselves by these methods.
    public void SaveSandboxAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SAND_BOX);
    public void SaveSandboxAutomatedAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SAND_BOX_AUTOMATED);
    public void SaveSandboxReplaysAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SAND_BOX_REPLAYS);
    public void SaveSyncPvpSandboxAsLastOpenBattleTabScreen() => Remember(KALN_BATTLE_SCREEN_SYNC_PVP_SANDBOX);

    /// <summary>
    /// There is a single key, so each call replaces the page stored before.
    /// </summary>
    private static void Remember(string screen) => Preferences.Set(KALN_BATTLE_SCREEN_KEY, screen);

    /// <summary>Opens an event's page, or all game modes when the event is over.</summary>
    private void Open<T>(LiveEventFace face, T place)
    {
        // Checked at each opening, as a stored value can outlive its event. With "legendaryEvent"
        // stored and the event closed, ToBattle calls ToLegendaryEvent, CanEnter returns false,
        // and game modes open and store "gamemodes", so the next tap no longer tries the event.
        if (face.CanEnter(menus.Player)) ShowScreenAndHideOthers(face.Screen, place);
        else ToGameModes();
    }
}
