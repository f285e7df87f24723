/*
 * Shows developers how the game stands with the server and lets them hold back events, simulate
 * failures, and choose other rules or packages. Elements adds groups where they apply: rules and
 * packages need Services.Content, while account and log controls need services with accounts.
 * Toggles hold no state of their own but read and write the services and settings; the private
 * fields keep the inputs and the finished list of boards. ConnectionStatusWidget can be switched
 * on from here, then works apart from the page and reads the sync status and the queue in each
 * OnFrame.
 */
using System.Text;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the state of the connection to the server, and lets developers disturb it.</summary>
public sealed class DebugConnectionPanel : DebugPanel
{
    /// <summary>
    /// Sent as the id of a quest to provoke a refusal, so it must not be the id of a real one.
    /// </summary>
    private const string NoQuest = "THE CAKE IS A LIE!";

    /// <summary>
    /// Inputs, except _boardList, which is the result of ListBoards for the filter in _boards.
    /// </summary>
    private string _report = "", _packages = "", _search = "", _boards = "", _boardList = "";
    /// <summary>
    /// Its number serves as an index into the names of the enum, which Enum.GetNames sorts by
    /// value. That fits as long as the values run 0, 1, 2 and so on without gaps.
    /// </summary>
    private ManifestUpgradeBehaviour _behaviour;

    public override string Name => "Connection";
    public override int Order => 7;

    /// <summary>
    /// Asks Local at each use, so the page does not hold on to services that have been replaced.
    /// </summary>
    private GameServices Services => Local.Services;
    private ClientAPI Client => Services.clientApi;
    private ITransferCodeProgression TransferCode => Menus.Player.TransferCodeProgression;

    /// <summary>
    /// Lambdas look the services up at each call, but method groups such as IsProcessGameEvents are
    /// bound to the object that is there when the list is built. Toggles whose action ignores its
    /// argument merely flip the service, whatever value was asked for, so they depend on the shown
    /// state being the current one.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugText(() => $"Env: {Services.Environment.EnvironmentName}\nConnected: {Services.IsConnected()}\nMessages in queue: {Services.GetGameEventQueueSize()}\n"
            + $"Messages in tracking queue: {Services.trackingService.GetNumEvents()}\nLast game event error: {Client.WasLastGameEventError()}\n"
            + $"{(Services.SyncErrors > 0 ? $"<color=red>Num sync errors: {Services.SyncErrors}</color>" : "Num sync errors: 0")}\n{Describe(Services)}"),
        new DebugText(DescribePlayer),
        new DebugToggle("Show it on all pages", () => SceneObject.FindAll<ConnectionStatusWidget>().Length > 0, isOn => DebugWidget.Get<ConnectionStatusWidget>(Menus).Show(isOn)),
        new DebugToggle("Tell what goes wrong", Menus.Settings.IsNotifyOnError, Menus.Settings.SetNotifyOnError) { Note = "In a banner: errors of the log, and what the server refuses" },
        new DebugToggle("Process Game Events", Services.gameEventService.IsProcessGameEvents, _ => Services.gameEventService.ToggleProcessGameEvents()) { Note = "Otherwise they wait, as without a connection" },
        new DebugToggle("Send events one by one", () => Client.devSizedBatches, isOn => Client.devSizedBatches = isOn),
        new DebugToggle("As if offline", Local.Services.IsFakeOffline, _ => Local.Services.ToggleFakeOffline()) { Note = "No server is reached, not even the one on this machine" },
        new DebugToggle("Simulate timeouts", Services.gameEventService.IsIgnoringFirstGameEventResponse, _ => Services.gameEventService.ToggleIgnoringFirstGameEventResponse()) { Note = "Ignore First GameEvent Response" },
        new DebugToggle("Suppress live event creation", Menus.Player.DebugProgression.GetSuppressLiveEvents, Menus.Player.DebugProgression.SetSuppressLiveEvents)
        { Note = "Makes the server act as if you are about to switch game config and not serve new events." },
        .. Services.Content is { } content ? [RulesInUse(content), RulesOfThisBuild(content), .. RulesOfExperiments(content), BestRulesOfThisBuild(content), BringAnew, OnlyInForeground(content), KeepManifest(content), BreakGlobal(content), .. PackagesOf(content)] : Array.Empty<DebugElement>(),
        new DebugButton("Drop what is not sent yet", () =>
        {
            // The queue is emptied before synchronising, as events that are still in it could
            // otherwise reach the server.
            Client.Debug_ClearGameEventQueue();
            Synchronise();
        }) { Note = "The player's state comes from the server then." },
        new DebugButton("Provoke Out Of Sync",
            () => Services.gameEventService.ClaimQuest(new(NoQuest), 123, false, [], (_, error) =>
            {
                // An error is the expected outcome here, so it is logged for debugging only and
                // not shown as a failure.
                if (error != null) QMLogger.LogDebug($"The server has refused: {error.GetErrorMessage()}");
            })) { Note = "The server refuses it, and the game has to find back." },
        new DebugButton("Send All Tracking Events", () => KalnTrackingIntegrationTest.TrackAll(LocalPlayer.Tracking, new(Services.commonTrackingEventsService))) { Note = "Events about how the game is used, with made-up values." },
        new DebugButton("Force Refresh Newsfeed", () => Menus.Player.NewsfeedManager.ForceDownload(() => Menus.messagePopup.Get()!.Show("Newsfeed Ready"))),
        new DebugButton("Log GuildWar Dates", () => QMLogger.LogError(DescribeWars())),
        .. Services.HasAccounts ? ForServers : [],
        .. Lists,
    ];

    /// <summary>
    /// The list is worked out here and when its filter changes, not whenever the text is read.
    /// Boards that appear while the page is open are missing until then.
    /// </summary>
    public override void HandleOnOpened() => _boardList = ListBoards();

    /// <summary>
    /// Elements includes these only if the services have accounts. Controls for the admin page, the
    /// account service and each linked phone service appear just where these exist or are
    /// connected, as found when the list is built.
    /// </summary>
    private IEnumerable<DebugElement> ForServers =>
    [
        new DebugButton("Compare all heroes' power", () => Menus.Player.DebugProgression.CompareUnitPowerWithServer(
            [.. Menus.Player.UnitProgression.GetUnlockedUnits().Select(hero => hero.Id)],
            error => Menus.messagePopup.Get()!.Show(error == null ? "The server has worked out the same" : $"It did not work: {error.GetErrorMessage()}"))),
        new DebugButton("An answer that comes too late", () =>
        {
            Services.Debug_TestTimeout();
            Menus.messagePopup.Get()!.Show("User stats: REMOVED");
        }),
        .. Services.endpoints.AdminToolPage(Services.GetUserId()) is { } page
            ? [new DebugButton("This player in the admin tool", () => Menus.viewCommandExecutor.OpenUrl(page)) { Note = "In the browser" }] : Array.Empty<DebugElement>(),
        new DebugInput("What has happened", () => _report, text => _report = text),
        new DebugButton("Send the log", () =>
        {
            // A report of blanks is replaced by a fixed sentence, so the upload carries some text
            // in any case. Without a log manager nothing is sent.
            Services.crashLogManager?.UploadLogs("MANUAL_UPLOAD_UNKNOWN_ERROR", LogMetadata.UploadType.Manual, _report.Trim() is { Length: > 0 } report ? report : "The game is very good :).");
            _report = "";
        }),
        new DebugHeading("Account"),
        new DebugButton("Request Transfer Code", () => TransferCode.RequestTransferCode(error => Tell(error, "It is there"))),
        new DebugButton("Reset Transfer Code", () => TransferCode.Cheat_ResetTransferCode(error => Tell(error, "It is forgotten"))),
        .. Services.vellIdService is { } accounts ? [new DebugButton("Quillmark ID: Expire session", accounts.DevSignOutButStayConnected) { Note = "The account stays linked." }] : Array.Empty<DebugElement>(),
        .. (((string Name, APlatformConnectService Phone, Action<Action<Error>> Unlink)[])
            [("GooglePlay", Services.googlePlayService, Menus.viewCommandExecutor.DisconnectFromGooglePlay), ("GameCenter", Services.gameCenterService, Menus.viewCommandExecutor.DisconnectFromGameCenter)])
            .Where(it => it.Phone.IsConnected()).SelectMany(it => (DebugButton[])
            [
                new($"{it.Name} Disconnect", () => it.Unlink(error => Tell(error, "The server has forgotten it"))),
                new($"{it.Name} Local Disconnect", it.Phone.DevDisconnect) { Note = "The server still knows of it." },
            ]),
    ];

    private static DebugText RulesInUse(ContentServices content) => new(() => $"Rules {content.Versions.GameConfig}{(content.HasNewerRules ? ", and others from the next page on" : "")}");

    /// <summary>
    /// The override has three forms that the toggles tell apart: null means none, an empty list
    /// means the bundled rules alone, and a list with one name means the rules of that experiment.
    /// </summary>
    private DebugToggle RulesOfThisBuild(ContentServices content) => new("Bundled Config", () => Menus.Settings.GetGameConfigOverride() is { Count: 0 }, isOn =>
    {
        // Switching on also ends the choice of the best rules, as the second argument becomes
        // false. Switching off removes the override but leaves that choice as it was: with it
        // enabled, the arguments are null and true. ReadNewer then makes the content look at the
        // rules again.
        Menus.Settings.SetGameConfigOverride(isOn ? [] : null, !isOn && Menus.Settings.IsMultiConfigOverrideEnabled());
        content.ReadNewer();
    }) { Note = "only use bundled default game config" };

    /// <summary>
    /// One toggle for each variation, all reading the same override, so at most one name is on:
    /// choosing B replaces the list [A] by [B], and A reads as off. A list that is empty or holds
    /// two names leaves them all off.
    /// </summary>
    private IEnumerable<DebugToggle> RulesOfExperiments(ContentServices content) => content.Variations.Select(name =>
        new DebugToggle($"Only the rules of the experiment '{name}'", () => Menus.Settings.GetGameConfigOverride() is [var chosen] && chosen == name, isOn =>
        {
            Menus.Settings.SetGameConfigOverride(isOn ? [name] : null, !isOn && Menus.Settings.IsMultiConfigOverrideEnabled());
            content.ReadNewer();
        }) { Note = "As they came with this build; from the next page on" });

    private DebugToggle BestRulesOfThisBuild(ContentServices content) => new("The best rules of this build", Menus.Settings.IsMultiConfigOverrideEnabled, isOn =>
    {
        // Switching on clears the override, so "Bundled Config" and the experiments read as off.
        // Switching off passes the current override back unchanged, since the call sets both
        // values together.
        Menus.Settings.SetGameConfigOverride(isOn ? null : Menus.Settings.GetGameConfigOverride(), isOn);
        content.ReadNewer();
    }) { Note = "Those that fit the player's experiments, whatever the server names" };

    private DebugToggle BringAnew => new(
        "Clear DLC on AppStart", () => Menus.Settings.IsFeatureToggleEnabled(FeatureToggle.ClearDlcOnAppStart), isOn => Menus.Settings.SetFeatureToggle(FeatureToggle.ClearDlcOnAppStart, isOn))
    { Note = "Delete downloaded bundles on AppStart" };

    /// <summary>
    /// The sense is reversed: on means that background downloads are not allowed.
    /// </summary>
    private DebugToggle OnlyInForeground(ContentServices content) => new("Disable AB background downloads", () => !content.Packages.BackgroundDownloadsAllowed, isOn =>
    {
        // The feature toggle records the choice in the settings, while the property changes the
        // packages in use at once. The toggle reads the property, so both have to be set together
        // to agree.
        Menus.Settings.SetFeatureToggle(FeatureToggle.DisableAssetBundleBackgroundDownload, isOn);
        content.Packages.BackgroundDownloadsAllowed = !isOn;
    }) { Note = "Disables downloading asset bundles in the background (enabling won't clear current download queue)" };

    private static DebugToggle KeepManifest(ContentServices content) => new("Keep the packages that are used", () => content.Packages.IsLocked, content.Packages.SetActiveManifestLocked)
        { Note = "Newer ones are brought, and count when this is switched off" };

    /// <summary>Changes to other packages, as if the server had announced them.</summary>
    private IEnumerable<DebugElement> PackagesOf(ContentServices content) =>
    [
        new DebugText(() => $"Packages {content.Packages.Version}{(content.Packages.PendingVersion is { } next ? $", and soon {next}" : "")}"),
        new DebugInput("Version of other packages", () => _packages, text => _packages = text),
        new DebugChoice("How they come", Enum.GetNames<ManifestUpgradeBehaviour>(), () => (int)_behaviour, index => _behaviour = (ManifestUpgradeBehaviour)index),
        new DebugButton("Change over to these packages", () => content.Updates.ApplyAssetBundleManifestUpgradeState(
            new() { toManifestVersion = _packages.Trim(), upgradeBehaviour = _behaviour, clientVersion = new ActiveBuildSettings().VersionWithVersionCode }, null)),
        new DebugButton("Clear downloaded Asset Bundles", content.Packages.DeleteAllDownloadedBundles),
    ];

    /// <summary>The lists are long, so they stand at the end.</summary>
    private IEnumerable<DebugElement> Lists =>
    [
        new DebugHeading("Boards and packages"),
        new DebugInput("List boards whose names hold", () => _boards, text =>
        {
            // The filter has to be stored first, because ListBoards reads the field. The search
            // for packages below needs no such step, as its text is worked out at each read.
            _boards = text.Trim();
            _boardList = ListBoards();
        }),
        new DebugText(() => _boardList),
        .. Services.Content is { } content
            ? [new DebugInput("List packages whose names hold", () => _search, text => _search = text), new DebugText(() => content.Packages.GetAssetBundleDebugString(_search.Trim()))] : Array.Empty<DebugElement>(),
    ];

    /// <summary>
    /// Puts the boards of the packages, if there is content, before those of the universe. For the
    /// universe, upper and lower case do not matter, and an empty filter lets each board through.
    /// The numbers behind an id are the indexes of its spawn point sets: a board with three sets
    /// ends in "0,1,2,".
    /// </summary>
    private string ListBoards() => (Services.Content is { } content ? content.Packages.GetAssetBundleBoardsDebugString(_boards) + "\n" : "") + "<b>Universe:</b>\n" + string.Concat((Globals.Get()?.currentKalnUniverse?.Boards ?? [])
        .Where(it => it.Id.Contains(_boards, StringComparison.OrdinalIgnoreCase)).Select(it => $"{it.Id} {string.Concat(it.SpawnPointSets.Select((_, set) => $"{set},"))} \n"));

    private static DebugButton BreakGlobal(ContentServices content) => new("A broken global configuration", content.Debug_SetBrokenGlobalGameConfig)
    { IsDangerous = true, Note = "At the next start, which has to go on with the one of this build" };

    /// <summary>
    /// A backend on this machine is checked first, so it is named whatever IsConnected says.
    /// Without one, three waiting events and no connection give "Ok, 3 events wait, not connected".
    /// </summary>
    internal static string Describe(GameServices services) =>
        $"{services.GetSyncStatus()}, {services.GetGameEventQueueSize()} events wait{(services.localBackend != null ? ", all on this machine" : services.IsConnected() ? $", connected with {services.Environment.Host}" : ", not connected")}";

    /// <summary>Describes the values that most often differ from the server's.</summary>
    private string DescribePlayer()
    {
        // Read from the player of the menus at each call, so the text follows a change of the
        // account. The cast cuts the power level down to a whole number.
        var player = Menus.Player;
        return $"Player name: {player.playerProgression.GetName()}\nPower level: {(int)player.playerProgression.GetPowerLevel()}\nEnergy: {player.staminaProgression.GetCurrentAmount()}\n"
            + $"Black Stones: {player.resourceProgression.GetResourceAmount(ResourceType.gems)}\nGold: {player.resourceProgression.GetResourceAmount(ResourceType.gold)}\n"
            + $"Collection: {player.UnitProgression.GetUnlockedUnitIds().Count}\nIn guild: {player.guildProgression.IsInGuild()}\nGuild state: {player.guildProgression.HasGuildState()}";
    }

    /// <summary>
    /// Ends the requests for transfer codes and for unlinking. A failure shows its code, not the
    /// longer message that other buttons show.
    /// </summary>
    private void Tell(Error? error, string done) => Menus.messagePopup.Get()!.Show(error == null ? done : $"It did not work: {error.errorCode}");

    /// <summary>Describes the seasons of guild wars. The current ones stand out.</summary>
    private string DescribeWars()
    {
        // Each season is followed by its own phases, found by the season's number. Missing lists
        // of seasons or phases count as empty. The live events come after all the seasons.
        StringBuilder text = new();
        // The server's clock decides what is current, so a wrong clock on the device does not move
        // the mark.
        var (current, now) = (Menus.Player.GuildWarProgression.GetCurrentSeason(), TimeManager.ServerTimeUtc());
        foreach (var season in Local.Data.guildWar.seasons ?? [])
        {
            text.Append("<---------------\n").Append(Mark($"Season: {season.season}\n", season.season == current)).Append($"Dates: {Write(season.seasonStartDate)} - {Write(season.seasonEndDate)}\n")
                .Append($"Player facing dates: {Write(season.playerFacingSeasonStartDate)} - {Write(season.seasonResultExpectedOn)}\n--------------->\n");
            foreach (var phase in (Local.Data.guildWar.warSchedule ?? []).Where(it => it.season == season.season))
            {
                // Start and end both belong to the phase, compared in UTC. If one phase ends at
                // the moment the next begins, both are marked at that moment.
                text.Append(Mark($"{phase.type} Phase {phase.phase}: {Write(phase.startDate)} - {Write(phase.endDate)}\n",
                    phase.startDate.ToDateTimeUtcFromUnixMs() <= now && now <= phase.endDate.ToDateTimeUtcFromUnixMs()));
            }
        }
        Add<GuildWarsPreparationEventModuleData>("Preparation live events: \n");
        Add<GuildWarsEventModuleData>("War live events: \n");
        return text.ToString();

        // Appends the live events that have a module of type T, or nothing at all, not even the
        // title, if there are none. A time that is not set appears as an empty text.
        void Add<T>(string title)
        {
            var events = Menus.Player.LiveEventsProgression.GetAllLiveEventsWithModuleOfType<T>();
            if (events.Count == 0) return;
            text.Append("<---------------\n").Append(title);
            foreach (var it in events)
                text.Append($"activeTimeSlot: {it.activeTimeSlot.start?.ToLocalTime()} - {it.activeTimeSlot.end?.ToLocalTime()}\nvisibleUntil: {it.visibleUntil?.ToLocalTime()}\ntime left: {it.GetTimeLeft(Menus.Player.TimeSource)}\n");
            text.Append("--------------->\n");
        }

        static string Mark(string line, bool isNow) => isNow ? $"<b><color=#00FF00>{line}</color></b>" : line;
        // The configuration holds milliseconds since 1970 in UTC; the text is in the time zone of
        // the device, unlike the comparison for the mark.
        static string Write(long at) => $"{at.ToDateTimeUtcFromUnixMs().ToLocalTime()}";
    }
}

/// <summary>
/// Shows the state of the connection on all pages: while the game talks with the server, and for a moment after a change. The number of events that wait for the server is always shown.
/// </summary>
public sealed class ConnectionStatusWidget : DebugWidget
{
    /// <summary>
    /// A result stays for two seconds after a change, and at 120 degrees per second the spinner
    /// needs three seconds for a full turn.
    /// </summary>
    private const float NewsSeconds = 2, SignSize = 60, DegreesPerSecond = 120;

    /// <summary>
    /// Set in Build, which has to run before the first OnFrame.
    /// </summary>
    private SceneObject _spinner = null!, _ok = null!, _error = null!;
    private TextLabel _queueSize = null!;
    private SyncStatus _oldStatus = SyncStatus.Ok;
    /// <summary>
    /// Starts at 3, beyond the 2 seconds of news, so a connection that is Ok from the beginning is
    /// not announced as a change.
    /// </summary>
    private float _duration = NewsSeconds + 1;
    private bool _visible = true;

    /// <summary>Shows or hides the sign until the next frame, which checks whether cheats are allowed.</summary>
    public void SetVisible(bool visible) => _visible = visible;

    /// <summary>
    /// Places the three signs and the number in one row. OnFrame only switches them on and off, so
    /// nothing is created while the game runs.
    /// </summary>
    protected override void Build()
    {
        var row = Pieces.Row(this, 12);
        (_spinner, _ok, _error) = (Pieces.Sign("again", "cyan", row, SignSize).SceneObject, Pieces.Sign("check", "green", row, SignSize).SceneObject, Pieces.Sign("warning", "enemy", row, SignSize).SceneObject);
        _queueSize = Words(row);
    }

    protected override void OnFrame()
    {
        var services = Menus.Campaign.Player.Services;
        // Both are read once, so the signs and the number of one frame agree. The assignment below
        // works out its right side first and so still compares with the status of the previous
        // frame: a change sets the duration to 0, otherwise the time since the last frame is
        // added.
        var (status, waiting) = (services.GetSyncStatus(), services.GetGameEventQueueSize());
        (_duration, _oldStatus) = (status == _oldStatus ? _duration + Clock.RealDelta : 0, status);
        // Synchronising is shown for as long as it lasts, the other states for two seconds after a
        // change. When Synchronizing turns to Ok, the duration restarts at 0 and the check sign
        // stays until it reaches 2.
        var isNews = _visible && (status == SyncStatus.Synchronizing || _duration < NewsSeconds);
        _spinner.SetActive(isNews && status == SyncStatus.Synchronizing);
        // Worked out from the clock, not added up, so the angle does not depend on the frame rate.
        // The remainder keeps the sign: after 4 seconds, -480 becomes -120.
        _spinner.Transform.LocalAngles = new(0, 0, -Clock.RealNow * DegreesPerSecond % 360);
        _ok.SetActive(isNews && status == SyncStatus.Ok);
        _error.SetActive(isNews && status == SyncStatus.Error);
        // Does not depend on isNews, so waiting events are counted on screen even while the signs
        // are hidden.
        _queueSize.SceneObject.SetActive(waiting > 0);
        _queueSize.Text = $"{waiting}";
        // The background goes only when neither a sign nor the number needs it.
        Get<Engine.Image>()!.Enabled = isNews || waiting > 0;
        // Comes last, so a value from SetVisible holds for one OnFrame before the cheat mode
        // decides again. With cheats off, the signs are hidden from the next frame on.
        _visible = Menus.Settings.IsCheatModeEnabled();
    }
}
