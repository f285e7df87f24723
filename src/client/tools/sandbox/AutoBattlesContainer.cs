/*
 * Builds the panel on which units, a mode and options are chosen for endless battles, and starts
 * those battles or configured tests. Init hands over the services, and Show supplies units and
 * boards and makes the first choice. All ways of picking change _autoBattlesUnits through Pick and
 * then call UpdateAmount, which renews the count, the hint, the start button and the grid.
 * OnStartAutoBattle turns the choice into a config for the selected mode, while StartTests loads
 * ready configs instead. The panel also counts, shares and deletes the reports of such battles.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets a developer choose the units and the boards for an endless row of battles.</summary>
public sealed class AutoBattlesContainer : Behaviour
{
    private const float Side = 24, Quarter = 250;
    private const int MinWavesTier = 10, MinTreasureBeachTier = 1;
    private const float SecondsBetweenCounts = 1;
    private static readonly Color _alwaysColor = new(1, 235 / 255f, 4 / 255f);
    /// <summary>
    /// The order matters: the dropdown's options are made from this array, and SelectedMode uses
    /// the dropdown's index to look up the mode here.
    /// </summary>
    private static readonly GameMode[] _modes = [GameMode.PvP, GameMode.TreasureBeach, GameMode.GuildBoss, GameMode.Waves];

    internal UnitGrid AutoBattlesEligibleHeroes = null!;
    internal TextLabel AutoBattlesAmountOfUnits = null!, ShareButtonLabel = null!, DeleteButtonLabel = null!, Hint = null!;
    internal Dropdown GamemodeDropDown = null!;
    public Toggle RunHeadless = null!, DisableTimouts = null!;
    private Button _startButton = null!;
    private TextLabel _userId = null!;
    /// <summary>
    /// Holds only chosen units, with how often they fight. A unit that is left out has no entry.
    /// </summary>
    private readonly OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> _autoBattlesUnits = [];

    /// <summary>The units that are only included if they are picked one by one.</summary>
    private readonly List<string> _boringUnits = [];
    /// <summary>
    /// Null until the first Show, which is how Show knows that it has to make the first choice and
    /// how IsReady gets its answer.
    /// </summary>
    private IReadOnlyList<IUnitModel> _whitelistedUnits = null!;
    private List<SandboxBattleOption> _availableBattles = null!;
    private IWidgetPool _widgetPool = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private Action<IEndlessBattleConfig>? _startEndlessBattles;
    private ITreasureBeachProgression? _treasureBeachProgression;
    private IWavesProgression? _wavesProgression;
    private float _countedAt;

    public void Init(
        Action<IEndlessBattleConfig> startEndlessBattles, IWidgetPool widgetPool, IViewCommandExecutor viewCommandExecutor, ITreasureBeachProgression treasureBeachProgression,
        IWavesProgression wavesProgression)
    {
        (_startEndlessBattles, _widgetPool, _viewCommandExecutor) = (startEndlessBattles, widgetPool, viewCommandExecutor);
        (_treasureBeachProgression, _wavesProgression) = (treasureBeachProgression, wavesProgression);
    }

    /// <summary>Shows the panel with all units chosen at first. Later it keeps the last choice.</summary>
    public void Show(IReadOnlyList<IUnitModel> whitelistedUnits, List<SandboxBattleOption> availableBoards)
    {
        SceneObject.SetActive(true);
        _availableBattles = availableBoards;
        // Read before the options are cleared and put back afterwards, so the mode outlasts a
        // reopening. A negative index becomes 0, the first mode.
        var mode = GamemodeDropDown.Index;
        GamemodeDropDown.Options.Clear();
        GamemodeDropDown.Options.AddRange(_modes.Select(mode => mode.ToString()));
        GamemodeDropDown.SetSilently(Math.Max(0, mode));
        _userId.Text = $"User Id: {(UserId.Length > 0 ? UserId : "[uninitialized]")}";
        ShowReports();
        // Only the first call takes over the units; later calls keep the old list, whereas the
        // boards are replaced each time.
        if (_whitelistedUnits == null)
        {
            _whitelistedUnits = whitelistedUnits;
            // Battles of these units might never end.
            _boringUnits.AddRange(whitelistedUnits.Where(unit => unit.GetProperties().Traits?.Exists(trait => trait is UnitTrait.Impervious or UnitTrait.NonAttacking) == true).Select(unit => unit.Id));
            // The boring units have to be listed before this, as SelectAll ends by taking them out
            // again. The first choice is therefore all units but those.
            SelectAll();
        }
        // Needed on later calls too, as the new boards may allow or prevent PvP battles without
        // any change to the units.
        ShowWhatIsMissing();
        AutoBattlesEligibleHeroes.WidgetPool = _widgetPool;
        AutoBattlesEligibleHeroes.Load(_whitelistedUnits, ShowPick);
    }

    public void Hide() => SceneObject.SetActive(false);
    public bool IsReady => _whitelistedUnits != null;

    /// <summary>Starts the battles as if a mode had been chosen on the panel.</summary>
    /// <param name="mode">One of the offered modes, TESTS for all active test battles in the content, or the name of a single one, which does not have to be active.</param>
    public void Begin(string mode)
    {
        // Compares with the options that Show fills in, so Show has to come before Begin. Case is
        // ignored: "waves" finds "Waves" at index 3.
        var index = GamemodeDropDown.Options.FindIndex(option => option.Equals(mode, StringComparison.OrdinalIgnoreCase));
        if (index >= 0)
        {
            // OnStartAutoBattle reads the mode from the dropdown, so it is set there first.
            GamemodeDropDown.Index = index;
            OnStartAutoBattle();
        }
        // The tests start with a lower battery than usual, as there may be no one to charge the device.
        else if (mode.Equals("tests", StringComparison.OrdinalIgnoreCase)) StartTests(AutomaticTestingScreen.LoadActiveConfigs, "content/testing", AutomaticTestingScreen.BatteryLevelToStop);
        else StartTests(() => AutomaticTestingScreen.LoadConfig(mode), $"content/testing called '{mode}'", AutomaticTestingScreen.BatteryLevelToStop);
    }

    // The choice of units

    public void SelectAll()
    {
        // Units that are already chosen keep their pattern, so one that fights in every battle is
        // not set back to Sometimes.
        foreach (var unit in _whitelistedUnits)
            if (!_autoBattlesUnits.ContainsKey(unit)) Pick(unit, AutoBattleUnitPickPattern.Sometimes);
        DeselectBoring();
    }

    public void DeselectAll()
    {
        foreach (var unit in _whitelistedUnits) Pick(unit, null);
        UpdateAmount();
    }

    /// <summary>
    /// Takes units away and adds none, so after NONE the choice stays empty. SelectAll and
    /// SelectReleased call it last, which also gives them their update of the display.
    /// </summary>
    public void DeselectBoring()
    {
        foreach (var unit in _whitelistedUnits)
            if (_boringUnits.Contains(unit.Id)) Pick(unit, null);
        UpdateAmount();
    }

    /// <summary>Chooses only heroes. A second call puts all of them into every battle.</summary>
    public void SelectReleased()
    {
        // Decided before the loop below changes the choice. Always is taken only if no other kind
        // of unit is chosen and every entry is at Sometimes, so further calls alternate between
        // the two patterns.
        var pattern = _autoBattlesUnits.All(unit => IsLineupUnit(unit.Key) && unit.Value == AutoBattleUnitPickPattern.Sometimes)
            ? AutoBattleUnitPickPattern.Always : AutoBattleUnitPickPattern.Sometimes;
        foreach (var unit in _whitelistedUnits) Pick(unit, IsLineupUnit(unit) ? pattern : null);
        DeselectBoring();

        // A unit without a list of traits counts as a hero; otherwise either of the two traits
        // rules it out.
        static bool IsLineupUnit(IUnitModel unit) => unit.GetProperties().Traits is not { } traits || !traits.Contains(UnitTrait.NPC) && !traits.Contains(UnitTrait.Summon);
    }

    /// <inheritdoc cref="SelectReleased"/>
    public void SelectReleasedHeroes() => SelectReleased();

    // The battles

    public void OnStartAutoBattle()
    {
        // Checked here as well as for the button, because Begin gets here without a tap on it.
        if (GetWhatIsMissing() != null) return;
        // The config gets its own copy, so picks made on the panel while battles run do not change
        // it.
        OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> units = new(_autoBattlesUnits);
        // The check above has already ruled out missing progressions for the waves and the
        // treasure beach. The last case stands for PvP, the only other mode on offer.
        IEndlessBattleConfig config = SelectedMode switch
        {
            GameMode.Waves => new EndlessWavesBattleConfig(units, _wavesProgression!.GetConfig(), MinWavesTier),
            GameMode.GuildBoss => new EndlessGuildBossBattleConfig(units, null),
            GameMode.TreasureBeach => new EndlessTreasureBeachBattleConfig(units, _treasureBeachProgression!.GetConfig(), MinTreasureBeachTier),
            _ => new EndlessPvpBattleConfig(units, null, _availableBattles.ConvertAll(battle => battle.Board.BoardId)),
        };
        config.DisableTimeouts = DisableTimouts.On;
        if (RunHeadless.On) _viewCommandExecutor.ShowHeadlessBattleRunnerPopup(config);
        else _startEndlessBattles?.Invoke(config);
    }

    /// <summary>
    /// An empty clipboard is deserialized to null. The array then holds one null config, which
    /// StartTests reports like one without a battle.
    /// </summary>
    public void HandleOnStartAutomaticBattlesFromJsonConfig() => StartTests(() => [JsonConvert.DeserializeObject<AutomaticTestingConfigDto>(Devices.Clipboard)!], "the clipboard");
    public void HandleOnStartAutomaticBattlesFromFile() => StartTests(AutomaticTestingScreen.LoadActiveConfigs, "content/testing");

    /// <summary>
    /// The configs come as a function and not as an array, so that errors while reading or parsing
    /// them are caught in here.
    /// </summary>
    private void StartTests(Func<AutomaticTestingConfigDto[]> load, string place, float? minimumBattery = null)
    {
        try
        {
            var configs = load();
            // One config without a game mode stops all of them. An empty array passes this test
            // and is reported further down.
            if (Array.Exists(configs, config => config?.battle?.gameMode == null))
            {
                KalnViewLogger.Log("Not starting testing one active config does not have a battle-node", LogTopic.EndlessBattleTester, LogLevel.Warning);
                ShowHint("One config has no battle config.", "gold");
                return;
            }
            // Only Begin gives a minimum battery. The battles then start from the callback of
            // BeginWhenCharged, while the panel's own buttons start them at once.
            if (configs.Length > 0 && minimumBattery != null)
                Run(AutomaticTestingScreen.BeginWhenCharged(configs, text => ShowHint(text, "muted"), () => Devices.Battery, () => _viewCommandExecutor.StartAutomaticBattles(configs, minimumBattery)));
            else if (configs.Length > 0) _viewCommandExecutor.StartAutomaticBattles(configs);
            else
            {
                KalnViewLogger.Log("Not starting testing because there is no active configs", LogTopic.EndlessBattleTester, LogLevel.Warning);
                ShowHint($"There is no test battle in {place}.", "gold");
            }
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            // Only errors of reading and parsing end here; any other exception goes on to the
            // caller.
            KalnViewLogger.Log($"Not starting testing as something is wrong in the parsing of one of the active config files: {e.Message}", LogTopic.EndlessBattleTester, LogLevel.Warning);
            ShowHint($"What is in {place} describes no test battle.", "gold");
        }
    }

    public void ShowHint(string text, string color) => (Hint.Text, Hint.Color) = (text, Theme.Color(color));

    // Battles with mistakes

    public void HandleOnShareAllAutoBattles()
    {
        _viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, ReplayFiles.LoadAllAutoBattleReplays());
        ShowHint("All reports are on the clipboard.", "muted");
    }

    public void HandleOnDeleteAllAutoBattles() => _viewCommandExecutor.ShowMessagePopup("Do you want to delete all AutoBattle-Reports?", () =>
    {
        // Runs only after the player has confirmed. The new count follows at once, so the buttons
        // do not offer deleted reports until the next regular count.
        ReplayFiles.DeleteAllAutoBattleReplays();
        ShowReports();
    }, showCancel: true);

    /// <summary>Updates the number of reports while the panel is open, as battles without a window can go on behind it.</summary>
    protected override void OnFrame()
    {
        // Counts at most once a second instead of in every frame. Each ShowReports resets the
        // time, whoever called it.
        if (IsReady && Clock.RealNow - _countedAt >= SecondsBetweenCounts) ShowReports();
    }

    private void ShowReports()
    {
        _countedAt = Clock.RealNow;
        var reports = ReplayFiles.CountAllAutoBattleReplays();
        (ShareButtonLabel.Text, DeleteButtonLabel.Text) = ($"Share {reports} Reports", $"Delete {reports} Reports");
        // The fields hold the labels, so the button is looked up among their parents. Both buttons
        // are disabled at 0 reports.
        foreach (var label in (TextLabel[])[ShareButtonLabel, DeleteButtonLabel]) label.GetInParents<Button>()!.Interactable = reports > 0;
    }

    /// <summary>
    /// Creates the controls that the other methods use without a null check, so it has to run
    /// before Show.
    /// </summary>
    protected override void OnCreated()
    {
        var panel = Shape.New<Image>("Panel", "panel", this).Stretch();
        panel.RaycastTarget = true;
        Text("Endless battles", "title", panel, Align.UpperLeft, 30, -24, 640, 80);
        AutoBattlesAmountOfUnits = Text("", "number", panel, Align.UpperRight, -30, -30, 200, 64, Align.MiddleRight);
        GamemodeDropDown = SandboxLayout.Dropdown("Mode", panel, Align.UpperLeft, Side, -128, Quarter + 30);
        GamemodeDropDown.Changed.Add(_ => ShowWhatIsMissing());
        Choice("ALL", 0, SelectAll);
        Choice("HEROES", 1, SelectReleasedHeroes);
        Choice("FIGHTERS", 2, DeselectBoring);
        Choice("NONE", 3, DeselectAll);
        AutoBattlesEligibleHeroes = Shape.New<RectTransform>("Units", "", panel).Stretch(Side, 350, Side, 216).SceneObject.Add<UnitGrid>();
        AutoBattlesEligibleHeroes.OnTapped = Toggle;

        // The executor is only read when the text is tapped, so the panel can be built before Init
        // has run.
        _userId = Text("", "caption", panel, Align.LowerLeft, Side + 6, 286, 1000, 50).Tap(() => _viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, UserId));
        Hint = Text("", "caption", panel, Align.LowerLeft, Side + 6, 236, 1000, 50);
        DisableTimouts = SandboxLayout.Toggle("No time limits", panel, Align.LowerLeft, Side + 6, 138, 320);
        RunHeadless = SandboxLayout.Toggle("Without a window", panel, Align.LowerLeft, Side + 346, 138, 340);
        _startButton = SandboxLayout.Button("START", "button.primary", panel, Align.LowerRight, -Side, 120, 330, OnStartAutoBattle, 100);
        Tool("Tests: clipboard", 0, HandleOnStartAutomaticBattlesFromJsonConfig);
        Tool("Tests: files", 1, HandleOnStartAutomaticBattlesFromFile);
        // Blank at first; ShowReports writes the text with the number of reports.
        ShareButtonLabel = Tool(" ", 2, HandleOnShareAllAutoBattles);
        DeleteButtonLabel = Tool(" ", 3, HandleOnDeleteAllAutoBattles);

        // Places the buttons in columns of 186: place 2 begins at 24 + 250 + 42 + 372 = 688.
        void Choice(string text, int place, Action onTap) => SandboxLayout.Button(text, "button", panel, Align.UpperLeft, Side + Quarter + 42 + place * 186, -124, 178, onTap, 72);

        // Returns the label and not the button, as the texts for sharing and deleting change with
        // the count. Place 3 begins at 24 + 3 * 261 = 807.
        TextLabel Tool(string text, int place, Action onTap)
        {
            var label = SandboxLayout.Button(text, "button", panel, Align.LowerLeft, Side + place * (Quarter + 11), 24, Quarter, onTap, 72).GetInChildren<TextLabel>()[0];
            label.FontSize = 28;
            return label;
        }
    }

    /// <summary>The player's id, which helps to find the battles of this device on the server.</summary>
    private static string UserId => Globals.Get().gameServices?.GetUserId() ?? "";

    private GameMode SelectedMode => _modes[GamemodeDropDown.Index];

    /// <summary>
    /// Uses the same check as OnStartAutoBattle, so the button is enabled just when a start would
    /// go through. It replaces whatever hint was shown before.
    /// </summary>
    private void ShowWhatIsMissing()
    {
        var missing = GetWhatIsMissing();
        _startButton.Interactable = missing == null;
        ShowHint(missing ?? SelectedMode switch
        {
            GameMode.GuildBoss => "Up to five of them against a boss, for five rounds.",
            GameMode.PvP => "Both sides are drawn from them. Yellow ones fight in every battle.",
            _ => "Up to five of them against waves of enemies.",
        }, missing == null ? "muted" : "gold");
    }

    /// <summary>
    /// The first match counts, so an empty choice is named before any lack of the mode. Comparing
    /// with true makes a missing progression or config count like one without battles. Guild bosses
    /// need nothing but a unit.
    /// </summary>
    private string? GetWhatIsMissing() => SelectedMode switch
    {
        _ when _autoBattlesUnits.Count == 0 => "Nobody is chosen.",
        GameMode.PvP when _availableBattles.Count == 0 => "There are no boards on which players meet.",
        GameMode.Waves when _wavesProgression?.GetConfig()?.tracks.Exists(track => track.tiers.Exists(tier => tier.battles.Count > 0)) != true => "The content has no battles against waves yet.",
        GameMode.TreasureBeach when _treasureBeachProgression?.GetConfig()?.tracks.Exists(track => track.tiers.Exists(tier => tier.battles?.Count > 0)) != true =>
            "The content has no battles at the treasure beach yet.",
        _ => null,
    };

    private void Toggle(IUnitModel unit)
    {
        // Each tap moves a unit one step on: left out, Sometimes, Always, left out again.
        Pick(unit, !_autoBattlesUnits.TryGetValue(unit, out var pattern) ? AutoBattleUnitPickPattern.Sometimes : pattern == AutoBattleUnitPickPattern.Sometimes ? AutoBattleUnitPickPattern.Always : null);
        UpdateAmount();
    }

    /// <param name="pattern">How often the unit fights; null to leave it out.</param>
    private void Pick(IUnitModel unit, AutoBattleUnitPickPattern? pattern)
    {
        // A new pattern for a chosen unit keeps its place in the order, whereas a unit that was
        // removed and picked again goes to the end. The display is not updated here, so callers
        // can pick many units and call UpdateAmount once.
        if (pattern is { } wanted) _autoBattlesUnits[unit] = wanted;
        else _autoBattlesUnits.Remove(unit);
    }

    private void ShowPick(HeroWidget widget, IUnitModel unit)
    {
        // For a unit that is not chosen, pattern is just the default value, so it only counts
        // together with isPicked.
        var isPicked = _autoBattlesUnits.TryGetValue(unit, out var pattern);
        widget.SetSelectionVisibility(isPicked, isPicked && pattern == AutoBattleUnitPickPattern.Always ? _alwaysColor : null);
    }

    private void UpdateAmount()
    {
        AutoBattlesAmountOfUnits.Text = $"{_autoBattlesUnits.Count}/{_whitelistedUnits.Count}";
        ShowWhatIsMissing();
        // Makes the grid show the new picks; the dictionary itself tells no one of its changes.
        AutoBattlesEligibleHeroes.Refresh();
    }
}
