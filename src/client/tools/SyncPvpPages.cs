/*
 * Fills gallery sheets with player avatars in their variants and with the screens of live matches.
 * The screens get their data from interfaces made by Answers.Create, whose lambdas receive the
 * name of the member asked for and its arguments. In LiveMatchPage, the controls change fields
 * that the entries of Sheets and those lambdas read, so a screen follows them when it is shown or
 * asks again. An entry that needs a further button leaves its screen in _search or _opening, and
 * Open adds the button after the base class has opened the sheet.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows players' avatars with all decorations.</summary>
internal sealed class AvatarPage : GalleryPage
{
    /// <summary>
    /// The config answer in Open compares ids with this one to grant the premium effect, so the
    /// avatar data must use the same constant.
    /// </summary>
    private const string Premium = "belvora_pellion_02";

    public override string Name => "avatars";
    public override int Order => 64;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        sheet.Caption = "Players' pictures";
        UnitArt.Know([new() { Id = "sarmaAlmoric", Faction = "Sarmanites" }, new() { Id = "belvoraPellion", Faction = "BelvoraOrdovar" }, new() { Id = "vethruQuellor", Faction = "Vethrune" }]);
        var pool = new WidgetPool();
        // Each avatar asked for gets a config with its own id, so new cases below need no entry
        // here. Questions that are not named get null.
        pool.Init(
            Answers.Create<IPlayerProgression>((question, arguments) => question == nameof(IPlayerProgression.GetAvatarConfig)
                ? new AvatarConfigDto { avatarId = (string)arguments[0], condition = "rewarded", effect = Equals(arguments[0], Premium) ? AvatarConfigDto.PREMIUM_EFFECT : null, value = "belvoraPellion" } : null),
            Answers.Create<IUnitProgression>((question, _) => question == nameof(IUnitProgression.GetPropertiesForUnit) ? new UnitProperties { FactionId = "BelvoraOrdovar" } : null),
            Answers.Create<IFeatureUnlocker>((question, _) => question == nameof(IFeatureUnlocker.CanDownloadDLC) ? true : null));
        // The size matches that of each place below, into which the instances are stretched.
        var template = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(sheet.Body, 170, 170);
        AvatarData usual = AvatarData.CreateDefault(), premium = new(Premium, "frameLegend"), other = new("vethru_quellor_01", "frameBlue");
        (string, Action<PlayerAvatarWidget>)[] all =
        [
            ("Usual", it => it.Show(usual)), ("Chosen", it => it.Show(other, isSelected: true)), ("Present", it => { it.Show(usual); it.ChangeCurrent(true); }),
            ("Premium", it => it.Show(premium)), ("Locked", it => it.Show(other, isLocked: true)), ("To be unlocked", it => it.Show(other, isLocked: true, canCheatUnlock: true)),
            ("With its level", it => it.Show(other, heroLevel: 14)), ("Something new", it => it.Show(usual, onUpdateGreenDot: () => ImprovementState.Green(3))), ("Unknown", it => it.Show(AvatarData.CreateUnknown(null))),
            ("Arrow up", it => it.Show(usual, arrowIndicatorDirection: PlayerAvatarWidget.ArrowIndicatorDirection.Top)),
            ("Arrow right", it => it.Show(usual, arrowIndicatorDirection: PlayerAvatarWidget.ArrowIndicatorDirection.Right)),
            ("Empty", it => it.Show(new("", ""))),
        ];
        // Three columns around the middle: i % 3 - 1 gives -1, 0 or 1. Case 4 has column 0 and row
        // 1, so it lies at 0, -380.
        for (var i = 0; i < all.Length; i++)
        {
            var place = At(Shape.New<RectTransform>("Place", "", sheet.Body), Align.UpperCenter, (i % 3 - 1) * 340, -40 - i / 3 * 340, 170, 170);
            // The widget gets a child of its own to fill, so the caption can stay beside it under
            // the same place.
            all[i].Item2(pool.GetInstance(GuiId.AvatarWidget, template, Shape.New<RectTransform>("Inside", "", place).Stretch()));
            Text(all[i].Item1, "caption.center", place, Align.LowerCenter, 0, -100, 320, 36, Align.MiddleCenter);
        }
    }
}

/// <summary>Shows the screens of live matches against other players, one on each sheet.</summary>
internal sealed class LiveMatchPage : EndScreenPage
{
    private const int MostAttempts = 6, GemsForAttempt = 100, AttemptsWithAd = 2, MostVideos = 3, DaysOfEvent = 10, SecondsUntilRefill = 30;
    private const float Strength = 0.7f;

    private static readonly AvatarData _me = AvatarData.CreateDefault(), _other = new("vethru_quellor_01", "");

    public override string Name => "livematch";
    public override int Order => 65;
    protected override bool HasGround => true;
    protected override bool ControlsAll => true;

    /// <summary>
    /// No video is left at first, so a match to win points back offers none until the control
    /// raises the number.
    /// </summary>
    private int _attempts = MostAttempts, _videos;
    private bool _isPaid;
    private SyncPvpMatchType _kind = SyncPvpMatchType.Ranked;
    private SyncPvpRuleSet _rules = SyncPvpRuleSet.Boosts;
    /// <summary>
    /// Set by the entry that looks for an opponent and read in Open once the sheet is there.
    /// </summary>
    private SyncPvpFindMatchPopup? _search;
    private SyncPvpOpeningSequence? _opening;

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Attempts left to win points back", 0, MostAttempts, () => _attempts, to => _attempts = to),
        new DebugNumber("Videos left to watch for it", 0, MostVideos, () => _videos, to => _videos = to),
        new DebugToggle("The next one is paid already", () => _isPaid, to => _isPaid = to),
        Choice("Kind of match", () => _kind, to => _kind = to), Choice("Its rules", () => _rules, to => _rules = to),
    ];

    /// <summary>
    /// Names and values of an enum come in the same order, so the position of a name is also that
    /// of its value. This holds even if the numbers of the enum have gaps, which a plain cast of
    /// the index would not survive.
    /// </summary>
    private static DebugChoice Choice<T>(string text, Func<T> get, Action<T> set) where T : struct, Enum =>
        new(text, Enum.GetNames<T>(), () => Array.IndexOf(Enum.GetValues<T>(), get()), to => set(Enum.GetValues<T>()[to])) { Note = "While an opponent is looked for, and when the players come." };

    public override void Open(GallerySheet sheet)
    {
        (_search, _opening) = (null, null);
        // Must run after both fields are cleared and before they are read. Otherwise the button of
        // an earlier sheet could remain and act on a screen that is no longer shown.
        base.Open(sheet);
        if (_search is { } search) sheet.Controls = [new DebugButton("An opponent is found", search.AnimateHide), .. sheet.Controls];
        if (_opening is { } opening) sheet.Controls = [new DebugButton("The battle begins", opening.Hide) { Note = "They wait for it." }, .. sheet.Controls];
    }

    /// <summary>
    /// The list is built anew at each access, but a screen is created only when the action of its
    /// entry runs with the menus.
    /// </summary>
    protected override (string Title, Action<MenuSystems> Open)[] Sheets =>
    [
        ("Own turn", menus =>
        {
            var (hud, runner) = Hud(menus);
            // Calls the handler that the HUD stored in the runner during Setup. Hud must therefore
            // have returned before an entry raises anything.
            runner.OnTurnStart!(Turn(true, 27));
            hud.UpdateFriendlyVictoryPoints(3, 1);
            hud.UpdateEnemyVictoryPoints(1, 3);
            hud.HandleOnFriendlyPortraitTapped();
        }),
        ("The opponent's turn", menus =>
        {
            var (hud, runner) = Hud(menus);
            runner.OnTurnStart!(Turn(true, 30));
            // The own turn comes first, so that the HUD goes through the change from one player to
            // the other.
            runner.OnTurnStart!(Turn(false, 70));
            hud.UpdateFriendlyVictoryPoints(5, 5);
            hud.UpdateEnemyVictoryPoints(5, 5);
            hud.HandleOnSpeechBubbleTapped(1);
            runner.OnEnemyEmoteReceived!(3);
        }),
        ("Time runs out", menus =>
        {
            var (hud, runner) = Hud(menus);
            runner.OnTurnStart!(Turn(true, 54));
            hud.HandleOnEnemyPortraitTapped();
            hud.UpdateConnectivity(false);
        }),
        ("The players come", menus => Open(menus, true)),
        ("The opponent begins", menus => Open(menus, false)),
        ("The heroes", menus =>
        {
            var popup = Create<SyncPvpBattlePreviewPopup>(menus);
            popup.Init(Answers.Create<ISyncPvpProgression>());
            // Offer is passed as a function: the popup names a rarity and gets the units for it.
            popup.Show(
                new(Offer), _units, 5, 5, 60, 60,
                (_, _, _) => SyncPvpBattlePreviewPopup.OnStartBattlePressedResult.StartBattle, null, SyncPvpMatchType.Unranked, SyncPvpRuleSet.Boosts, UnitRarity.Rare, UnitRarity.Epic, true, false,
                hasUnlockedMachinesOfWar: false);
        }),
        ("A ranked match", menus => ShowEventMatch(menus, SyncPvpMatchType.Ranked)),
        ("A match to win points back", menus => ShowEventMatch(menus, SyncPvpMatchType.Redemption)),
        ("The factions", menus =>
        {
            var popup = Create<SyncPvpBattlePreviewPopup>(menus);
            popup.Init(Answers.Create<ISyncPvpProgression>());
            // The list of single units stays empty, as the second function groups them by faction.
            // Of the five ids, Skip(5 - i * 2) leaves none for the first faction, two for the
            // second and four for the third, which shows different amounts side by side.
            popup.Show(
                new(_ => [], rarity => [.. ((string[])["Sarmanites", "Skorrani", "Vethrune"]).Select((faction, i) => new SyncPvpFactionWidget.ViewData(
                    faction, KalnLocalization.Units.FactionNameTerm(faction), [.. _units.Select(id => Unit(id, 10, rarity, (int)rarity))], [.. _units.Skip(5 - i * 2)], 3 - i, null, (_, _) => { }))]), [], 5, 5, 60, 60,
                (_, _, _) => SyncPvpBattlePreviewPopup.OnStartBattlePressedResult.StartBattle, null, SyncPvpMatchType.Unranked, SyncPvpRuleSet.Boosts, UnitRarity.Rare, UnitRarity.Epic, false, true);
        }),
        ("Looking for an opponent", menus =>
        {
            // Keeping the popup in _search is what gives this sheet its button "An opponent is
            // found".
            var popup = _search = Create<SyncPvpFindMatchPopup>(menus);
            // Gives the popup the turns on which both players deploy; it has to be there before
            // Show.
            popup.Init(Answers.Create<ISyncPvpProgression>((question, _) => question == nameof(ISyncPvpProgression.GetDraftConfig)
                ? new DraftConfigDto { player1DeployTurns = [2, 3], player2DeployTurns = [2, 3] } : null));
            popup.Show([.. _units.Select(id => Unit(id))], _kind, _rules, popup.AnimateHide, true, true, Machine(), EndOfEvent);
        }),
        ("Redemption", Redemption),
        ("A message", menus => menus.messagePopup.Get()!.Show("Your opponent has lost the connection. You win.", titleText: "The match is over")),
    ];

    /// <summary>
    /// Offer joins both lists in this order and gives level 15 - i, from 15 for the first to 5 for
    /// the eleventh. A twelfth id would get level 4, and moving an id changes its level.
    /// </summary>
    private static readonly string[] _units = ["sarmaAlmoric", "belvoraPellion", "skorrWarden", "vethruCorruskar", "sarmaVessant"],
        _others = ["vethruQuellor", "skorrKrawlik", "nhorvCaldrek", "gorruRhovan", "azvarMarrowin", "mirelVindrel"];

    /// <summary>Returns more units than can fight, the strongest first.</summary>
    private static List<SyncPvpBattlePreviewPopup.SyncPvpUnit> Offer(UnitRarity rarity) => [.. _units.Concat(_others).Select((id, i) => new SyncPvpBattlePreviewPopup.SyncPvpUnit(Unit(id, 15 - i, rarity, (int)rarity), Strength))];

    /// <summary>
    /// Counted from the present server time at each read, so the end stays ten days away however
    /// long the page is open.
    /// </summary>
    private static DateTime EndOfEvent => KalnCore.TimeManager.ServerTimeUtc().AddDays(DaysOfEvent);

    /// <summary>
    /// ShowEventMatch offers the machine in the rarity asked for but takes its id from the default
    /// one, so the id must not depend on the rarity.
    /// </summary>
    private static IUnitModel Machine(UnitRarity rarity = UnitRarity.Rare) => Unit("belvoraOrdnanceBattery", 10, rarity, isMachine: true);

    /// <summary>
    /// Shows the preview of an event match and lets attempts be used up. The answers read
    /// _attempts, _videos and _isPaid when asked, so it is enough to show the same popup again
    /// after a change. Only a ranked match has a machine of war.
    /// </summary>
    private void ShowEventMatch(MenuSystems menus, SyncPvpMatchType kind)
    {
        var hasMachine = kind == SyncPvpMatchType.Ranked;
        var popup = Create<SyncPvpBattlePreviewPopup>(menus);
        // Five tokens of six, so that a token can be spent while the next one is still on its way.
        var tokens = Answers.Create<IStaminaProgression>((question, _) => question switch
        {
            nameof(IStaminaProgression.GetCurrentAmount) => 5, nameof(IStaminaProgression.GetMaxAmount) => 6,
            nameof(IStaminaProgression.IsRegenerating) or nameof(IStaminaProgression.CanSpend) or nameof(IStaminaProgression.CanSpendDefaultAmount) => true,
            nameof(IStaminaProgression.TimeUntilNextIncrease) or nameof(IStaminaProgression.TimeUntilNextFullStamina) or nameof(IStaminaProgression.TimeBetweenIncreases) => TimeSpan.FromHours(2), _ => null,
        });
        TimeSource time = new();
        // Taken once, outside the lambda, so the countdown of 30 seconds goes on when the popup is
        // shown again instead of starting afresh.
        var refill = time.GetServerTime() + new KalnCore.Time<KalnCore.Milliseconds>(SecondsUntilRefill * 1000);
        // The price rises with each attempt used: with 6 left it is (6 - 6 + 1) * 100 = 100, with
        // 4 left 300, with 1 left 600. With none left gems are refused. A video is allowed while
        // fewer than two attempts are used, that is with 6 or 5 left.
        var progression = Answers.Create<ISyncPvpProgression>((question, _) => question switch
        {
            nameof(ISyncPvpProgression.TryGetActiveLiveEvent) => true, nameof(ISyncPvpProgression.HasUnclaimedRedemptionToken) => _isPaid,
            nameof(ISyncPvpProgression.TimestampAtWhichRefillByAdsBecomesAvailableAgain) or nameof(ISyncPvpProgression.TimestampAtWhichRefillByGemsBecomesAvailableAgain) => refill,
            nameof(ISyncPvpProgression.IsAllowedToUseGemsToRefillRedemptionToken) => _attempts > 0,
            nameof(ISyncPvpProgression.IsAllowedToWatchAdToRefillRedemptionToken) => MostAttempts - _attempts < AttemptsWithAd,
            nameof(ISyncPvpProgression.GetRedemptionGemCost) => (MostAttempts - _attempts + 1) * GemsForAttempt, nameof(ISyncPvpProgression.GetCurrentRedemptionPoolAmount) => 12,
            nameof(ISyncPvpProgression.GetMaxPossiblePointsForRedemption) => 11,
            nameof(ISyncPvpProgression.GetStaminaProgression) => tokens, _ => null,
        });
        popup.Init(progression);
        // The connection answers yes to everything and resources suffice, so here the attempts and
        // videos decide what can be paid. Both must be set up before the first ShowWhatIsLeft.
        popup.InitRedemption(
            time, new TimeScheduler(time), Answers.Create<IConnectionService>((_, _) => true), Videos(() => _videos > 0, () => _videos > 0),
            Answers.Create<IResourceProgression>((question, _) => question == nameof(IResourceProgression.HasResourceAmount) ? true : null), menus.viewCommandExecutor);
        ShowWhatIsLeft();

        // Also called from TakeAttempt, which the two payment callbacks below run, so paying leads
        // back to the same popup with new numbers.
        void ShowWhatIsLeft() => popup.Show(
            new(rarity => hasMachine ? [.. Offer(rarity), new(Machine(rarity), Strength)] : Offer(rarity)), _units, 5, 5, 30, 60,
            (_, _, _) => SyncPvpBattlePreviewPopup.OnStartBattlePressedResult.StartBattle, null, kind, SyncPvpRuleSet.Boosts, UnitRarity.Rare, UnitRarity.Legendary, hasMachine, false,
            new(EndOfEvent, UnitRarity.Rare, hasMachine ? Machine().Id : "", [TriggeredAbilityType.EnvStartProtection], (_, _) => { }, (_, _, _) => TakeAttempt(), (_, _, _, _) =>
            {
                // Lowered before TakeAttempt, because that shows the popup again and the number
                // must be right by then.
                _videos--;
                TakeAttempt();
            }));

        void TakeAttempt()
        {
            // Stops at 0, the lower end of the control's range; a negative number would also raise
            // the price further.
            _attempts = Math.Max(0, _attempts - 1);
            ShowWhatIsLeft();
        }
    }

    /// <summary>Shows both ways to pay for a match, with everything that can prevent it.</summary>
    private static void Redemption(MenuSystems menus)
    {
        var canvas = Layer("Canvas");
        TimeSource time = new();
        (int Units, bool IsOnline, bool HasTokens, bool MayRefill, bool HasMachine)[] cases =
            [(5, true, true, true, true), (5, true, true, true, false), (3, true, true, true, false), (5, true, false, true, true), (5, true, true, false, true), (5, false, true, true, true)];
        // One row for each case, with the video button on the left and the gems button on the
        // right. The first two differ only in the machine; the later ones each take away something
        // else: units, tokens, the permission to refill, the connection.
        for (var i = 0; i < cases.Length; i++)
        {
            var (amount, isOnline, hasTokens, mayRefill, hasMachine) = cases[i];
            // The variables of a case are new in each round, so the lambdas of a row keep their
            // own values after the loop has ended. The refill time is worked out at each question
            // and stays 5,000 seconds ahead, unlike the fixed one in ShowEventMatch.
            var progression = Answers.Create<ISyncPvpProgression>((question, _) => question switch
            {
                nameof(ISyncPvpProgression.TryGetActiveLiveEvent) => true,
                nameof(ISyncPvpProgression.IsAllowedToWatchAdToRefillRedemptionToken) or nameof(ISyncPvpProgression.IsAllowedToUseGemsToRefillRedemptionToken) => mayRefill,
                nameof(ISyncPvpProgression.TimestampAtWhichRefillByAdsBecomesAvailableAgain) or nameof(ISyncPvpProgression.TimestampAtWhichRefillByGemsBecomesAvailableAgain) =>
                    time.GetServerTime() + new KalnCore.Time<KalnCore.Milliseconds>(5_000_000),
                nameof(ISyncPvpProgression.GetRedemptionGemCost) => 50, _ => null,
            });
            var online = Answers.Create<IConnectionService>((_, _) => isOnline);
            var ad = Place<SyncPvpRedemptionAdButton>(-264);
            // A video is there in every case, so hasTokens alone decides whether one may be
            // watched.
            ad.Init(time, new TimeScheduler(time), progression, Videos(() => true, () => hasTokens), online, menus.FlyoutManager);
            ad.Show(5, amount, null, true, hasMachine);
            var gems = Place<SyncPvpRedemptionGemsButton>(264);
            // For this button hasTokens means that the player has enough of the resource, so one
            // flag makes both buttons of a row unaffordable.
            gems.Init(time, new TimeScheduler(time), progression, online, menus.FlyoutManager,
                Answers.Create<IResourceProgression>((question, _) => question == nameof(IResourceProgression.HasResourceAmount) ? hasTokens : null), menus.viewCommandExecutor);
            gems.Show(5, amount, null, true, hasMachine);

            // Uses i of the loop, so both buttons of a case share a row: -200 for the first, -1100
            // for the sixth. The centres are 528 apart and the buttons 500 wide, which leaves 28
            // between them.
            T Place<T>(float x) where T : Component => At(Shape.New<RectTransform>("Place", "", canvas), Align.UpperCenter, x, -200 - i * 180, 500, 140).SceneObject.Add<T>();
        }
    }

    /// <param name="areThere">Whether the device has a video to show.</param>
    /// <param name="areLeft">Whether the player may watch another one today.</param>
    private static IAdsProgression Videos(Func<bool> areThere, Func<bool> areLeft)
    {
        // Both functions are called at each question, so a changed _videos counts at once. Every
        // question but CanSpendDefaultAmount gets a time of seven hours; a member that returns
        // something else needs a case of its own.
        var tokens = Answers.Create<IAdsTokenProgression>((question, _) => question == nameof(IAdsTokenProgression.CanSpendDefaultAmount) ? areLeft() : TimeSpan.FromHours(7));
        return Answers.Create<IAdsProgression>((question, _) => question switch
        {
            nameof(IAdsProgression.GetAdsTokenProgression) => tokens, nameof(IAdsProgression.IsAdAvailable) => areThere(), _ => null,
        });
    }

    /// <summary>
    /// Creates the HUD of a running match and the runner it listens to. Entries play the part of
    /// the match by calling the handlers of that runner.
    /// </summary>
    private static (SyncPvpBattleHud, ISynchronousRunner) Hud(MenuSystems menus)
    {
        var hud = Create<SyncPvpBattleHud>(menus);
        hud.Init(SoundPlayer.Instance);
        // Holds what the HUD assigns to the properties of the runner, by property name. Each call
        // of Hud has its own, so sheets do not share handlers.
        Dictionary<string, object> events = [];
        var runner = Answers.Create<ISynchronousRunner>((question, arguments) =>
        {
            // Property accessors arrive as "get_" or "set_" and the name, so [4..] turns
            // "get_OnTurnStart" into the key "OnTurnStart". A property that was not set gives
            // null. Adding a handler with += works too, as it reads the property and then sets it.
            if (question.StartsWith("get_", StringComparison.Ordinal)) return events.GetValueOrDefault(question[4..]);
            if (question.StartsWith("set_", StringComparison.Ordinal)) events[question[4..]] = arguments[0];
            return null;
        });
        // Here the HUD can store its handlers; without this step the entries would call null.
        hud.Setup(runner, Answers.Create<IStateMachineActions>());
        hud.Show("Aldery", _me, "Computer (Yrsella)", _other, 60_000, 60_000, SyncPvpRuleSet.Boosts, "4f1c22ab-77", "", "");
        // Starts every HUD as connected; the entry "Time runs out" takes the connection away
        // afterwards.
        hud.UpdateConnectivity(true);
        return (hud, runner);
    }

    /// <summary>Returns a turn that began that many seconds ago.</summary>
    private static TurnTimerModel Turn(bool isMe, int seconds) => new(isMe, 60_000, 60_000, 60_000, KalnCore.TimeManager.Steady.UtcNow.AddSeconds(-seconds));

    /// <summary>
    /// Shows the opening through ShowSyncPvpOpeningSequenceCommand, with a TestMenu that holds the
    /// screen created here. Kind and rules are read at this moment, so a later change of the
    /// controls needs the sheet to be opened again.
    /// </summary>
    private void Open(MenuSystems menus, bool iAmStarting)
    {
        // The same screen goes to _opening, so that the button "The battle begins" can hide it.
        var screen = _opening = Create<SyncPvpOpeningSequence>(menus);
        if (SoundPlayer.Instance is { } sounds) screen.Init(sounds);
        screen.MatchTitle.Init(menus.TooltipManager, Answers.Create<ISyncPvpProgression>());
        new ShowSyncPvpOpeningSequenceCommand(new TestMenu<SyncPvpOpeningSequence>(screen), TestDouble.New<TestSyncNetwork>().Object)
            .Execute("Aldery", _me, "Morwen", _other, iAmStarting, _kind, _rules, UnitRarity.Epic, null, true, true);
    }
}
