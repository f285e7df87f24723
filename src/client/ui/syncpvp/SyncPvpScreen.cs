/*
 * Offers the choice of rules, board and times for a live test match, and starts that match or
 * tells others of it. OnCreated builds the controls, Init supplies the services and the stored
 * times, and Show fills the lists; the boards are read from the configuration once. A change of
 * the rules runs through UpdateBoardSelection, UpdateMapDropdown and ApplySelectedBoard, which
 * ends in the board picture. The private Choice gathers the current settings for OnPlay and
 * TakeNewChoice, while Follow puts in the settings of another player and locks the controls for
 * them.
 */
using System.Globalization;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets developers set up a live match outside any event: its rules, its board and its time.</summary>
public sealed class SyncPvpScreen : MainNavigationMenu, IBackButtonControlled
{
    /// <summary>The keys under which the typed values are stored for the next match.</summary>
    public const string TurnTimeKey = "LiveMatch_TurnSeconds", TimeBankKey = "LiveMatch_BankSeconds";
    private const int VersionLetters = 6;
    /// <summary>
    /// The position in this array is the index in the dropdown; Show, Choose and RuleSet all rely
    /// on that.
    /// </summary>
    private static readonly SyncPvpRuleSet[] _ruleSets = [SyncPvpRuleSet.Boosts, SyncPvpRuleSet.Draft, SyncPvpRuleSet.Territories, SyncPvpRuleSet.Boosts_Infested];

    internal SyncPvpMatchTitle Title = null!;
    internal PlayerAvatarWidget AvatarPrefab = null!;
    internal RectTransform AvatarContainer = null!;
    internal PlayerNameEditWidget PlayerNameEditWidget = null!;
    internal Button CloseButton = null!;
    internal InputField TurnTimeInput = null!, TimeBankInput = null!;
    internal Toggle IgnoreBattleVersionToggle = null!, IsFactionWarToggle = null!;
    internal TextLabel BattleVersionText = null!;
    internal Dropdown RuleSetDropDown = null!, LevelDropdown = null!;
    internal RawImage HotseatMapPreview = null!;
    private IPlayerProgression _playerProgression = null!;
    private ISyncPvpProgression _syncPvpProgression = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private ISynchronousNetwork _synchronousNetwork = null!;
    private IGameServices _gameServices = null!;
    private ActiveBuildSettings _activeBuildSettings = null!;
    private KalnUniverse _universe = null!;
    private GameConfigDto _gameConfig = null!;
    private Action? _onBackButtonPressed;
    private PlayerAvatarWidget? _currentAvatar;
    private SceneObject _playButton = null!, _hostHint = null!;
    private readonly List<Button> _mapArrows = [];
    private (SyncPvpRuleSet, string?, int, int) _toldChoice;
    /// <summary>
    /// Null until Follow is first called, so that the first choice counts as changed.
    /// </summary>
    private (SyncPvpRuleSet?, string?, int?, int?)? _followed;
    /// <summary>
    /// Kept while the screen is hidden, so that the next Show offers the same rules again.
    /// </summary>
    private int _lastDropdownIndex;
    /// <summary>
    /// The battle whose picture was drawn last. It stays when the chosen rules have no board, so
    /// check the list before using it.
    /// </summary>
    private SandboxBattleOption? _hotsetCurrentBattle;
    private List<SandboxBattleOption> _availableBattlesShown = [];
    private Dictionary<SyncPvpRuleSet, List<SandboxBattleOption>>? _availableBoards;

    public int CurrentHotseatBoardIndex { get; private set; }

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;

    public void Init(
        IPlayerProgression playerProgression, ISyncPvpProgression syncPvpProgression, IViewCommandExecutor viewCommandExecutor, ISynchronousNetwork synchronousNetwork, IGameServices gameServices,
        ActiveBuildSettings activeBuildSettings, GameConfigDto? gameConfig, KalnUniverse universe, Action onBackButtonPressed)
    {
        GuiId = GuiId.SyncPvpSandboxScreen;
        (_playerProgression, _syncPvpProgression, _viewCommandExecutor, _synchronousNetwork) = (playerProgression, syncPvpProgression, viewCommandExecutor, synchronousNetwork);
        (_gameServices, _activeBuildSettings, _gameConfig, _universe, _onBackButtonPressed) = (gameServices, activeBuildSettings, gameConfig!, universe, onBackButtonPressed);
        Title.Init(TooltipManager, syncPvpProgression);
        PlayerNameEditWidget.Init(playerProgression, viewCommandExecutor, verifyOnEndEditing: true);
        PlayerNameEditWidget.ChangeEditable(true);
        // Init should run once, as each call adds another handler to both fields.
        Remember(TurnTimeInput, TurnTimeKey, syncPvpProgression.GetDefaultTurnSeconds());
        Remember(TimeBankInput, TimeBankKey, syncPvpProgression.GetDefaultTimeBankSeconds());

        static void Remember(InputField field, string key, int usual)
        {
            // Filled before the handler is added, so that showing the usual value does not store
            // it.
            field.SetSilently($"{Preferences.GetInt(key, usual)}");
            field.Changed.Add(text => Preferences.Set(key, text));
        }
    }

    public void Show(bool showBackButton)
    {
        Show();
        CloseButton.SceneObject.SetActive(showBackButton);
        // Show runs again for each visit, and the names would pile up without this.
        RuleSetDropDown.Options.Clear();
        RuleSetDropDown.Options.AddRange(_ruleSets.Select(rules => HudTexts.Get(KalnLocalization.SyncPvp.Ruleset_Name, rules)));
        RuleSetDropDown.SetSilently(_lastDropdownIndex);
        UpdateBoardSelection();
        ShowPlayer();
        BackButtonManager?.Register(this);
        // Shortens the version to its first six letters: 1a2b3c4d is shown as 1a2b3c.
        if (_activeBuildSettings.GetBattleVersion(false) is { Length: > VersionLetters } version) BattleVersionText.Text = version[..VersionLetters];
        _synchronousNetwork.Connect(_gameServices.GetUserId() ?? "");
    }

    /// <summary>The boards that support each set of rules.</summary>
    public Dictionary<SyncPvpRuleSet, List<SandboxBattleOption>>? AvailableBoards
    {
        get
        {
            // The first read loads the boards, which needs the configuration and the universe from
            // Init.
            LoadBoards();
            return _availableBoards;
        }
    }

    public void LoadBoards()
    {
        if (_availableBoards != null) return;
        // An entry for every value of the enum lets the loop below add without checking, also for
        // rules that the dropdown does not offer.
        _availableBoards = Enum.GetValues<SyncPvpRuleSet>().ToDictionary(rules => rules, _ => new List<SandboxBattleOption>());
        foreach (var entry in _gameConfig.battles.syncPvpBoards ?? [])
        {
            if (_universe.GetBoard(entry.BoardId ?? "") is not { } board) continue;
            // One option for each pair of starting places and game mode: a board with two sets
            // that both support Boosts appears twice under Boosts, with the indices 0 and 1.
            for (var i = 0; i < board.SpawnPointSets.Count; i++)
                foreach (var tiles in board.SpawnPointSets[i].GameModeTiles) _availableBoards[tiles.GameMode].Add(new(board.Id, i));
        }
    }

    public void ShowPlayer()
    {
        PlayerNameEditWidget.Show();
        // Also reached after the avatar was edited, and then the instance at hand is kept and just
        // filled again.
        if (_currentAvatar == null) _currentAvatar = WidgetPool.GetTrackedInstance(this, GuiId, AvatarPrefab, AvatarContainer);
        _currentAvatar.Show(_playerProgression.GetSelectedAvatar(), onPressed: _ => HandleEditAvatar(), isTappable: true);
    }

    /// <returns>The settings of the match that the player would like; null when they have not changed.</returns>
    public PlayGamePayloadDto? TakeNewChoice()
    {
        var choice = Choice;
        // Without a board nothing could be played, so nothing is told. Otherwise a change from 30
        // to 45 seconds, say, is returned once, and further calls return null until something
        // changes again.
        if (choice == _toldChoice || choice.Board == null) return null;
        _toldChoice = choice;
        return new() { overrideRuleset = choice.Rules, overrideMapId = choice.Board, overrideTurnTime = choice.Turn, overrideTimeBank = choice.Bank };
    }

    /// <summary>Shows the settings of another player, which can't be changed.</summary>
    /// <returns>Whether they have changed.</returns>
    public bool Follow(PlayGamePayloadDto choice)
    {
        // After a match the host sends the same choice again.
        var followed = (choice.overrideRuleset, choice.overrideMapId, choice.overrideTurnTime, choice.overrideTimeBank);
        if (_followed == followed) return false;
        _followed = followed;
        _hostHint.SetActive(true);
        // The arrows are locked as well, since they would change the board past the dropdown. No
        // method of this class unlocks the controls again.
        foreach (var control in (Selectable[])[RuleSetDropDown, LevelDropdown, TurnTimeInput, TimeBankInput, .. _mapArrows]) control.Interactable = false;
        Choose(choice);
        // Silent, because a normal change would store the host's time as the player's own
        // preference.
        TurnTimeInput.SetSilently($"{choice.overrideTurnTime}");
        TimeBankInput.SetSilently($"{choice.overrideTimeBank}");
        return true;
    }

    /// <summary>Selects the rules and the board.</summary>
    public void Choose(PlayGamePayloadDto choice)
    {
        // IndexOf gives -1 for rules that the dropdown does not offer, and Max turns that into the
        // first entry.
        RuleSetDropDown.SetSilently(Math.Max(0, Array.IndexOf(_ruleSets, choice.overrideRuleset ?? default)));
        // Called by hand after the silent change. It fills the list of boards that the next line
        // searches, so the order matters.
        HandleOnRulesetChanged(RuleSetDropDown.Index);
        // An unknown board gives -1, which UpdateMapDropdown replaces by the first one.
        UpdateMapDropdown(_availableBattlesShown.FindIndex(battle => battle.Board.BoardId == choice.overrideMapId));
    }

    /// <summary>
    /// Board is null when the rules have none, even though the last battle is still remembered. A
    /// time that is not a whole number above 0 in plain digits, such as 0, -5 or 1.5, is replaced
    /// by the default.
    /// </summary>
    private (SyncPvpRuleSet Rules, string? Board, int Turn, int Bank) Choice => (
        RuleSet, _availableBattlesShown.Count == 0 ? null : _hotsetCurrentBattle?.Board.BoardId, ReadSeconds(TurnTimeInput, _syncPvpProgression.GetDefaultTurnSeconds()),
        ReadSeconds(TimeBankInput, _syncPvpProgression.GetDefaultTimeBankSeconds()));

    public void OnMapChanged(int index) => ApplySelectedBoard();
    /// <summary>
    /// Wraps around: with 3 boards, 2 + 1 is not below 3, so the first one follows the last.
    /// </summary>
    public void OnMapRight() => UpdateMapDropdown(CurrentHotseatBoardIndex + 1 < _availableBattlesShown.Count ? CurrentHotseatBoardIndex + 1 : 0);
    /// <summary>
    /// Goes from the first board to the last. Without boards this passes -1, which
    /// UpdateMapDropdown takes as 0.
    /// </summary>
    public void OnMapLeft() => UpdateMapDropdown(CurrentHotseatBoardIndex > 0 ? CurrentHotseatBoardIndex - 1 : _availableBattlesShown.Count - 1);

    public void OnPlay()
    {
        // Also ensures that Choice has a board, which the call below takes for granted.
        if (_availableBattlesShown.Count == 0)
        {
            FlyoutManager.ShowGenericMessage("UI/SyncPvpScreen_NoBoard", _playButton);
            return;
        }
        var (rules, board, turn, bank) = Choice;
        _viewCommandExecutor.ShowFakeSyncPvpBattlePreviewPopup("", IgnoreBattleVersionToggle.On, rules, IsFactionWarToggle.On, turn, bank, board!);
    }

    public void HandleOnRulesetChanged(int index)
    {
        _lastDropdownIndex = index;
        UpdateBoardSelection();
    }

    public void HandleOnInfoButtonTapped(SceneObject button) => TooltipManager.ShowTitleDescription(button, ArrowPosition.Down, (title, description) =>
    {
        title.Show("UI/SyncPvpScreen_Tooltip_Title");
        KalnLocalization.SyncPvp.SyncPvpEventScreen_Tooltip(description);
    });

    public void HandleOnBackButtonPressed() => _onBackButtonPressed?.Invoke();
    public void HandleEditAvatar() => _viewCommandExecutor.ShowEditAvatar(_playerProgression.GetSelectedAvatar(), ShowPlayer);

    protected override void HideInternal()
    {
        base.HideInternal();
        BackButtonManager?.Unregister(this);
        ReturnAllTrackedInstancesToPool();
        // The avatar went back with the others, so ShowPlayer has to ask for another one next
        // time.
        _currentAvatar = null;
    }

    private SyncPvpRuleSet RuleSet => _ruleSets[Math.Clamp(RuleSetDropDown.Index, 0, _ruleSets.Length - 1)];

    private void UpdateBoardSelection()
    {
        Title.Show(SyncPvpMatchType.Unranked, RuleSet, supportsMachinesOfWar: false, IsFactionWarToggle.On);
        _availableBattlesShown = AvailableBoards!.GetValueOrDefault(RuleSet) ?? [];
        // Keeps the number of the board when the rules change: the third stays the third if the
        // new list is long enough, otherwise the first is taken.
        UpdateMapDropdown(LevelDropdown.Index);
    }

    private void UpdateMapDropdown(int selectedBoard)
    {
        LevelDropdown.SceneObject.SetActive(_availableBattlesShown.Count > 0);
        HotseatMapPreview.SceneObject.SetActive(_availableBattlesShown.Count > 0);
        LevelDropdown.Options.Clear();
        LevelDropdown.Options.AddRange(_availableBattlesShown.Select((_, i) => HudTexts.Get("UI/SyncPvpScreen_BoardNumber", ("NUMBER", $"{i + 1}"))));
        // Silent, and followed by ApplySelectedBoard, so that the board is applied once whether
        // the index came from the arrows, the rules or another player.
        LevelDropdown.SetSilently(selectedBoard >= 0 && selectedBoard < _availableBattlesShown.Count ? selectedBoard : 0);
        ApplySelectedBoard();
    }

    private void ApplySelectedBoard()
    {
        CurrentHotseatBoardIndex = LevelDropdown.Index >= 0 && LevelDropdown.Index < _availableBattlesShown.Count ? LevelDropdown.Index : 0;
        if (_availableBattlesShown.Count == 0) return;
        var battle = _availableBattlesShown[CurrentHotseatBoardIndex];
        // The same board with other starting places looks the same, so that it is not shown again.
        if (battle.Board.BoardId == _hotsetCurrentBattle?.Board.BoardId) return;
        _hotsetCurrentBattle = battle;
        if (_universe.GetBoard(battle.Board.BoardId) is { } board) HotseatMapPreview.Texture = BoardPreview.Create(board, battle.Board.SpawnpointSet, _universe);
    }

    /// <summary>The typed number of seconds, or the usual one when it is not valid.</summary>
    private static int ReadSeconds(InputField field, int usual) => int.TryParse(field.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var seconds) && seconds > 0 ? seconds : usual;

    protected override void OnCreated()
    {
        // Two columns share the width: 1080 - 48 = 1032 and (1032 - 16) / 2 = 508. The right one
        // starts at 24 + 508 + 16 = 548 and ends at 1056, 24 before the edge.
        const float margin = 24, width = 1080 - 2 * margin, half = (width - 16) / 2;
        BuildCanvas(10);
        var back = Shape.New<Image>("Back", "panel", this).Stretch(-6, -6, -6, -6);
        back.RaycastTarget = true;
        var page = Upright(Shape.New<RectTransform>("Page", "", this));
        LabelExtensions.Term("Headline", "title", page, Align.UpperLeft, margin + 6, -20, 700, 88, Align.MiddleLeft).Show("UI/SyncPvpScreen_Title");
        // The info button ends 24 + 92 = 116 from the right edge, so an offset of 24 + 104 = 128
        // leaves a gap of 12.
        CloseButton = Square("close", -margin - 104, HandleOnBackButtonPressed);
        // Gets its tap handler afterwards, since the tooltip is anchored to the button itself,
        // which must exist first.
        var info = Square("info", -margin, null);
        info.Tell(() => HandleOnInfoButtonTapped(info.SceneObject));

        var player = Panel("card.own", page, Align.UpperLeft, margin, -124, width, 156);
        AvatarPrefab = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(this, 124, 124);
        AvatarContainer = Slot("Avatar", player, Align.MiddleLeft, 16, 0, 124, 124);
        var name = At(Shape.New<InputField>("Name", "input", player).Hint("Name"), Align.MiddleLeft, 164, 0, 460, 88);
        PlayerNameEditWidget = PlayerNameEditWidget.Create(name);
        Caption("BattleVersion", player, Align.UpperRight, -24, -34, 300, Align.MiddleRight);
        BattleVersionText = Text("TEST", "number", player, Align.LowerRight, -24, 34, 300, 44, Align.MiddleRight);

        var title = At(Shape.New<RectTransform>("Match", "", page), Align.UpperLeft, margin, -296, width, 128);
        Title = SyncPvpMatchTitle.Create(title, width);
        Title.Stretch();
        // Choice means the local function below here, which hides the property of that name.
        RuleSetDropDown = Choice("Rules", margin, HandleOnRulesetChanged);
        LevelDropdown = Choice("Board", margin + half + 16, OnMapChanged);

        var map = Panel("well", page, Align.UpperLeft, margin, -574, width, 760);
        HotseatMapPreview = At(Shape.New<RawImage>("Board", "", map), Align.MiddleCenter, 0, 0, 640, 725);
        HotseatMapPreview.RaycastTarget = false;
        Arrow("left", Align.MiddleLeft, 20, OnMapLeft);
        Arrow("right", Align.MiddleRight, -20, OnMapRight);

        TurnTimeInput = Number("TurnTime", margin);
        TimeBankInput = Number("TimeBank", margin + half + 16);
        IsFactionWarToggle = Switch("FactionWar", margin);
        // The match title is told whether it is a faction war, so it has to be drawn again.
        IsFactionWarToggle.Changed.Add(_ => UpdateBoardSelection());
        IgnoreBattleVersionToggle = Switch("IgnoreBattleVersion", margin + half + 16);
        var hint = LabelExtensions.Term("HostChooses", "body.center", page, Align.UpperCenter, 0, -1610, width, 60);
        hint.Show("UI/SyncPvpScreen_HostChooses");
        _hostHint = hint.SceneObject;
        _hostHint.SetActive(false);
        var play = At(Shape.New<Button>("Play", "button.primary", page).Text(HudTexts.Get("UI/SyncPvpScreen_Play").ToUpperInvariant()), Align.LowerCenter, 0, 40, width, 140);
        play.Clicked.Add(OnPlay);
        _playButton = play.SceneObject;
        SceneObject.SetActive(false);

        Button Square(string sign, float x, Action? onTap)
        {
            var button = At(Shape.New<Button>(sign, "button", page), Align.UpperRight, x, -20, 92, 88);
            Sign(sign, "text", button, Align.MiddleCenter, 0, 3, 48);
            if (onTap != null) button.Clicked.Add(onTap);
            return button;
        }

        // The term is the end of the text key, and its callers also name their control by it:
        // Rules reads UI/SyncPvpScreen_Rules, so renaming it needs a new text.
        void Caption(string term, EngineObject parent, Align corner, float x, float y, float wide, Align align = Align.MiddleLeft) =>
            LabelExtensions.Term(term, "caption", parent, corner, x, y, wide, 34, align).Show($"UI/SyncPvpScreen_{term}");

        Dropdown Choice(string term, float x, Action<int> onChanged)
        {
            Caption(term, page, Align.UpperLeft, x + 4, -436, half);
            var choice = At(Shape.New<Dropdown>(term, "input", page), Align.UpperLeft, x, -472, half, 88);
            choice.Changed.Add(onChanged);
            return choice;
        }

        void Arrow(string sign, Align side, float x, Action onTap)
        {
            var button = At(Shape.New<Button>(sign, "button", map), side, x, 0, 100, 140);
            Sign(sign, "text", button, Align.MiddleCenter, 0, 3, 70);
            button.Clicked.Add(onTap);
            _mapArrows.Add(button);
        }

        InputField Number(string term, float x)
        {
            Caption(term, page, Align.UpperLeft, x + 4, -1350, half);
            return At(Shape.New<InputField>(term, "input", page), Align.UpperLeft, x, -1386, half, 88);
        }

        // The label starts 20 after the toggle, which is 80 wide, and ends 10 before the column
        // does.
        Toggle Switch(string term, float x)
        {
            var toggle = At(Shape.New<Toggle>(term, "toggle", page), Align.UpperLeft, x, -1500, 80, 80);
            LabelExtensions.Term(term, "body", page, Align.UpperLeft, x + 100, -1500, half - 110, 80, Align.MiddleLeft).Show($"UI/SyncPvpScreen_{term}");
            return toggle;
        }
    }
}
