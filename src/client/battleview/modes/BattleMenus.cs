/*
 * Turns a request for a battle into a mode source and hands it to the scene loader, usually with
 * the services from CreateGameModeServices. Modes with a page in the battle tab go through
 * StartMatchOf, which calls TryStartMatch and, only if that succeeds, sets the page to return to.
 * While Instead is set, TryStartMatch and TryOpenLiveMatches run its action and load nothing. The
 * sandbox overload with onFinished calls the loader directly, past these checks. Other code
 * reaches the object through an extension property on the general menus, which creates it on first
 * use.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The menus that are used only for battles, and the methods to start and leave battles.</summary>
public sealed partial class BattleMenus(MenuSystems menus) : IBattles
{
    public IMenu<KalnGameHud> kalnGameHud { get; init; } = null!;
    public IMenu<KalnUnitHudsContainer> kalnUnitHudsContainer { get; init; } = null!;
    /// <summary>
    /// May be null, and CreateGameModeServices passes it on as it is, so a mode source has to cope
    /// without a deployment HUD.
    /// </summary>
    public IMenu<UnitDeploymentHud>? unitDeploymentHud { get; init; }
    public IMenu<UnitDraftingHud>? unitDraftingHud { get; init; }
    public IMenu<ReplayHud> replayHud { get; init; } = null!;
    public IMenu<UserReplayHud> userReplayHud { get; init; } = null!;
    public IMenu<InvisibleTapReplayHud> invisibleTapReplayHud { get; init; } = null!;
    public IMenu<GuildBossHud> guildBossHud { get; init; } = null!;
    public IMenu<BattleEndScreen> kalnBattleEnd { get; init; } = null!;

    // Live matches
    public IMenu<SyncPvpBattleHud> SyncPvpBattleHud { get; set; } = null!;
    public IMenu<SyncPvpMatchOverSequence> SyncPvpMatchOverSequence { get; set; } = null!;
    public IMenu<SyncPvpBattleEndScreen> SyncPvpBattleEndScreen { get; set; } = null!;
    public IMenu<SyncPvpEventBattleEndScreen> SyncPvpEventBattleEndScreen { get; set; } = null!;

    /// <summary>Handles the start of battles where there is no real game, as in galleries of the menus.</summary>
    internal (GameModeServices Services, Action Begin)? Instead { get; set; }

    private UserProgression Player => menus.Player;
    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    public GameModeServices CreateGameModeServices()
    {
        // Checked before the globals are read, so the replacement also works where no game data
        // has been loaded.
        if (Instead is { } instead) return instead.Services;
        var globals = Globals.Get();
        return new(
            Player, globals.gameConfigData.gameConfigDto!, globals.currentKalnUniverse, Commands, unitDeploymentHud, globals.logger, globals.tutorialStatus, menus);
    }

    // Starting battles

    public void StartMatch(IGameModeSource gameModeSource, bool checkIfAlreadyRunning = true) => TryStartMatch(new() { StartingGameMode = gameModeSource }, checkIfAlreadyRunning);

    /// <returns>False if another battle is running or another scene is being loaded.</returns>
    internal bool TryStartMatch(KalnMainInitialization match, bool checkIfAlreadyRunning = true)
    {
        // The replacement counts as a successful start. The result is true although no scene is
        // loaded, so callers go on to set their return page as after a real start.
        if (Instead is { } instead)
        {
            instead.Begin();
            return true;
        }
        // With checkIfAlreadyRunning false this guard is skipped, and only the loader can still
        // refuse the battle.
        if (checkIfAlreadyRunning && RunningBattle.IsActive)
        {
            KalnViewLogger.Log(
                $"Trying to load {match.StartingGameMode?.Name} match while a {RunningBattle.Mode ?? "None"} match is already active", LogTopic.BattleSetup,
                LogLevel.Error);
            return false;
        }
        // The loader's answer decides the result: false here means that it didn't accept the
        // battle, and callers must then leave the return page alone.
        return Loader.LoadBattle(match);
    }

    /// <summary>Starts a battle. However it ends, the player returns to the page of its mode.</summary>
    /// <param name="battleScreen">The page as the battle tab stores it, such as <see cref="KalnNavigation.KALN_BATTLE_SCREEN_PVP"/>.</param>
    /// <param name="preceedMetaPopups">Whether this page is shown before any popups.</param>
    private void StartMatchOf(string battleScreen, IGameModeSource gameModeSource, bool preceedMetaPopups = false)
    {
        // A battle that is already running keeps its own page.
        if (!TryStartMatch(new() { StartingGameMode = gameModeSource })) return;
        // The first argument is fixed to the battle tab, so a mode whose page lies elsewhere, such
        // as campaign events, has to call TryStartMatch and set its target itself.
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, battleScreen, preceedMetaPopups);
        // A tutorial may have set another destination after the previous battle.
        if (gameModeSource is not FriendlyGameModeSource) menus.WayFromBattle = null;
    }

    public void StartCampaignMatch(string campaignId, int locationIndex, CampaignType campaignType, bool? enemyIsAiControlled = null)
    {
        // An unknown campaign starts nothing and gives no message. A null enemyIsAiControlled
        // counts as true, so only an explicit false hands the enemy to someone other than the AI.
        // No return page is set on this path.
        if (Player.campaignProgressions.GetCampaign(campaignType, campaignId) is { } campaign)
            StartMatch(new CampaignGameModeSource(CreateGameModeServices(), campaign, locationIndex, enemyIsAiControlled ?? true), checkIfAlreadyRunning: true);
    }

    public void StartCampaignEventMatch(CampaignEventSourceData modeSourceData)
    {
        // Doesn't use StartMatchOf, because the way back leads to the campaign event screen and
        // not to a page of the battle tab. That screen needs no page name, hence the null, and it
        // comes before any popups.
        if (TryStartMatch(new() { StartingGameMode = new CampaignEventGameModeSource(CreateGameModeServices(), modeSourceData) }))
            menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.CampaignEvent, null, true);
    }

    public void StartLinearHeroEventMatch(ILinearHeroEventEncounterModel encounter) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_LINEAR_HERO_EVENT, new LinearHeroEventGameModeSource(CreateGameModeServices(), encounter));

    public void StartLegendaryEventMatch(ILegendaryEventEncounterModel encounter) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_LEGENDARY_EVENT, new LegendaryEventGameModeSource(CreateGameModeServices(), encounter));

    public void StartSurvivalMatch(SurvivalBattleData battleData) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_SEASONAL_EVENT, new SurvivalEventGameModeSource(CreateGameModeServices(), battleData));

    /// <summary>
    /// Unlike the other modes that use StartMatchOf, this one asks for its page to be shown before
    /// any popups.
    /// </summary>
    public void StartMachinesOfWarEventMatch(MachinesOfWarEventBattleData battleData) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_MACHINES_OF_WAR_EVENT, new MachinesOfWarEventGameModeSource(CreateGameModeServices(), battleData), preceedMetaPopups: true);

    public void StartWavesMatch(int trackIndex, int tierIndex, int battleIndex) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_WAVES, new WavesGameModeSource(CreateGameModeServices(), trackIndex, tierIndex, battleIndex));

    public void StartTreasureBeachMatch(int trackIndex, int tierIndex, int battleIndex) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_TREASURE_BEACH, new TreasureBeachGameModeSource(CreateGameModeServices(), trackIndex, tierIndex, battleIndex));

    public void StartGuildBossMatch(GuildBossEncounterModel encounterModel)
    {
        // The configuration is looked up by the encounter's index. Without one there is nothing to
        // fight, so the call ends without starting a battle.
        if (Player.guildBossProgression.GetGuildBossBattleConfiguration(encounterModel.Index) is { } config)
            StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_GUILD_BOSS, new GuildBossGameModeSource(CreateGameModeServices(), encounterModel.Index, config));
    }

    public void StartGuildWarsMatch(GuildWarBattleData battleData) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_GUILD_WARS, new GuildWarsGameModeSource(CreateGameModeServices(), battleData));

    public void StartSandboxMatch(ISandboxBattleConfig sandboxConfig)
    {
        // Also answers a call that passes only the configuration, because C# prefers an overload
        // that needs no default values. It skips the check for a running battle, so a sandbox
        // battle can be requested during another one.
        var services = CreateGameModeServices();
        StartMatch(new SandboxGameModeSource(sandboxConfig, Player.UnitProgression, services.GameConfig, services.Logger, Player.FeatureUnlocker), checkIfAlreadyRunning: false);
    }

    public void StartPvpMatch(PvpEncounter pvpEncounter) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_PVP, new PvpGameModeSource(CreateGameModeServices(), pvpEncounter));

    /// <summary>
    /// Shares the PvP page as its return page. StartMatchOf makes an exception for this mode and
    /// keeps WayFromBattle, so a destination set earlier still holds after a friendly match.
    /// </summary>
    public void StartFriendlyMatch(FriendlyMatchConfig config) => StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_PVP, new FriendlyGameModeSource(CreateGameModeServices(), config));

    /// <returns>False for a mode whose battles players can't watch.</returns>
    public bool StartUserReplayMatch(Replay replay)
    {
        // Both tests come before anything is loaded: the replay must be able to begin, and its
        // mode must have a strategy for replays.
        if (!ReplayScene.CanBegin(replay) || AReplayGameModeStrategy.For(replay, menus) is not { } strategy) return false;
        var globals = Globals.Get();
        // Members of a guild share replays in its chat.
        if (TryStartMatch(new()
            {
                StartingGameMode = new UserReplayGameModeSource(replay, strategy, Player.UnitProgression, globals.logger, menus, menus.Settings, globals.gameViewsRoutineStarter),
            })) menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Guilds, null, preceedMetaPopups: false);
        // The result tells only whether the replay can be watched. It is also true if
        // TryStartMatch refused because another battle is running; only the return to the guilds
        // is then left unset.
        return true;
    }

    // For developers

    public void StartSandboxMatch(ISandboxBattleConfig sandboxConfig, Action<IMatchState>? onFinished = null)
    {
        var globals = Globals.Get();
        // Goes straight to the loader, so neither Instead nor a running battle is considered.
        // OverrideMetaScene names the sandbox scene in place of the usual menus.
        Loader.LoadBattle(new()
        {
            StartingGameMode = new SandboxGameModeSource(
                sandboxConfig, globals.unitProgression, globals.gameConfigData.gameConfigDto!, globals.logger, globals.userProgression.FeatureUnlocker) { OnFinished = onFinished },
            OverrideMetaScene = KalnScene.KalnSandbox,
        });
    }

    public void StartEndlessMatches(IEndlessBattleConfig endlessConfig)
    {
        var globals = Globals.Get();
        // The method passes itself as a callback, so the mode source can open the scene again with
        // a configuration for the next run.
        KalnEndlessBattlesSceneMain.Open(new EndlessGameModeSource(
            endlessConfig, StartEndlessMatches, globals.unitProgression, globals.gameViewsRoutineStarter, globals.gameConfigData.gameConfigDto!, globals.currentKalnUniverse, globals.logger,
            new AutomaticBattleDataReporter(new BattleReportService())));
    }

    public void StartReplayMatch(Replay replay) => ReplayScene.Start(replay, ReplayStart.Steps, KalnScene.KalnReplays);
    public void StartTrailerReplayMatch(Replay replay) => ReplayScene.Start(replay, ReplayStart.Trailer, KalnScene.KalnReplays);

    // Live matches

    public bool TryOpenLiveMatches()
    {
        // Here the replacement returns false, unlike in TryStartMatch, because no live match
        // screen may be opened after it.
        if (Instead is { } instead)
        {
            instead.Begin();
            return false;
        }
        // Set before connecting, so the scene to return to is known even if a match follows at
        // once.
        LiveMatchServices.Of(Globals.Get()).MetaScene = KalnScene.KalnMeta;
        return ConnectLiveMatches() != null;
    }

    public ISynchronousNetwork? ConnectLiveMatches()
    {
        // Null tells the caller that there is no network to use. The action of Instead is not run
        // here; only TryOpenLiveMatches does that.
        if (Instead != null) return null;
        var services = LiveMatchServices.Of(Globals.Get());
        services.Connect();
        return services.SynchronousNetwork;
    }
}

/// <summary>
/// The cast relies on MenuSystems.Battles holding a BattleMenus. If another implementation of
/// IBattles is stored there first, the property throws an InvalidCastException.
/// </summary>
public static class BattleMenusOfMenus
{
    extension(MenuSystems menus)
    {
        /// <summary>The battle menus, for code that only knows the general menus. They are created on first use and stored in <see cref="MenuSystems.Battles"/>.</summary>
        public BattleMenus BattleMenus => (BattleMenus)(menus.Battles ??= new BattleMenus(menus));
    }
}
