/*
 * Runs the sandbox panel: it turns lists of units and boards into dropdowns and grids, and the
 * developer's choices into a battle config. Init has to come first and Show next, since Show fills
 * the controls and then runs OnGameModeChanged, which filters the boards, picks one and draws its
 * preview. The picks of both players live in _hotseatUnitsPlayers; whatever changes them ends in
 * RefreshUnitAmountsAndEnhancements, which brings labels, grids and enhancement slots up to date.
 * OnStartHotseat finally passes the config to the callback received in Init.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The panel on which a developer sets up a battle for two players on one device, each of them a person or the computer.</summary>
public sealed partial class SandboxContainer : Behaviour
{
    /// <summary>
    /// A preset of item stats; the label is what the dropdown shows, the stats are what it stands
    /// for.
    /// </summary>
    public sealed record FakeItemVO(string Label, UnitDynamicStats Stats);

    /// <summary>
    /// Gives the second number in the count labels and the length of the name list for the
    /// enhancement dropdowns. SandboxEnhancementDropdown.Slots holds the same number and has to
    /// change with it.
    /// </summary>
    private const int HotseatMaxUnitsPerPlayer = 5;
    private const string None = "None", WithoutMachine = "Without Machine of War";

    /// <summary>
    /// The order here is the order in the dropdown. GetSelectedGameMode parses the shown names back
    /// into enum values, so the options must stay the plain enum names.
    /// </summary>
    private static readonly GameModeOrRuleSet[] _gameModes =
    [
        GameMode.PvP, GameMode.Campaign, GameMode.CampaignEvent, GameMode.Survival, GameMode.TreasureBeach, GameMode.GuildBoss, GameMode.Waves, GameMode.Sandbox,
        SyncPvpRuleSet.Territories, SyncPvpRuleSet.Boosts, SyncPvpRuleSet.Draft, SyncPvpRuleSet.Boosts_Infested,
    ];

    /// <summary>
    /// Show puts None in front of these labels, so the preset at position i has the dropdown index
    /// i + 1: "Block 30% 211d" is 1, "Crit 100% 200d" is 4.
    /// </summary>
    private static readonly List<FakeItemVO> _fakeItemStatsPresets =
    [
        new("Block 30% 211d", new() { BlockChance = 30, BlockDamage = 211 }), new("Crit 30% 211d", new() { CritChance = 30, CritDamage = 211 }),
        new("Block 100% 200d", new() { BlockChance = 100, BlockDamage = 200 }), new("Crit 100% 200d", new() { CritChance = 100, CritDamage = 200 }),
    ];

    /// <summary>
    /// The outer index is the player, 0 or 1. HotseatUnitsPlayers hands out these same lists, so a
    /// reader who needs a lasting state has to copy them.
    /// </summary>
    private readonly List<List<IUnitModel>> _hotseatUnitsPlayers = [[], []];
    /// <summary>
    /// Null while the filtered list has no entry at the chosen index.
    /// </summary>
    private SandboxBattleOption? _hotsetCurrentBattle;
    private OrderedDictionary<GameModeOrRuleSet, List<SandboxBattleOption>>? _availableBattles;
    /// <summary>
    /// The boards that match mode and search, in the order of LevelDropdown, so that its index is
    /// also an index into this list.
    /// </summary>
    private List<SandboxBattleOption> _availableBattlesShown = [];
    private IReadOnlyList<IUnitModel> _whitelistedUnits = [], _machines = [], _bosses = [];
    private Action<ISandboxBattleConfig>? _startSandboxBattle;
    private ITreasureBeachProgression _treasureBeachProgression = null!;
    private IWavesProgression _wavesProgression = null!;
    private IUnitProgression _unitProgression = null!;
    private ISyncPvpProgression _syncPvpProgression = null!;
    private bool _isRealUnits, _generateItemsOnUnits;

    /// <summary>The units of the first and of the second player, in the order in which they were picked.</summary>
    public IReadOnlyList<IReadOnlyList<IUnitModel>> HotseatUnitsPlayers => _hotseatUnitsPlayers;

    /// <summary>The values of all controls, in the order of the panel.</summary>
    public IReadOnlyList<object> Controls =>
        [.. GetControls().Select(control => control switch { Toggle toggle => toggle.On, Dropdown dropdown => dropdown.Index, _ => (object)((InputField)control).Text })];

    /// <summary>
    /// Hidden controls are included because Controls and Restore match values by position. Leaving
    /// them out would shift the values whenever the settings are closed on one side and open on the
    /// other.
    /// </summary>
    private IEnumerable<Selectable> GetControls() => GetInChildren<Selectable>(inactive: true).Where(control => control is Toggle or Dropdown or InputField);

    /// <summary>
    /// Keeps the collaborators for later; the callback is first used when OnStartHotseat has a
    /// valid config.
    /// </summary>
    public void Init(
        Action<ISandboxBattleConfig> startSandboxBattle, IWidgetPool widgetPool, ITreasureBeachProgression treasureBeachProgression, IWavesProgression wavesProgression,
        IUnitProgression unitProgression, ISyncPvpProgression syncPvpProgression)
    {
        (_startSandboxBattle, _treasureBeachProgression, _wavesProgression) = (startSandboxBattle, treasureBeachProgression, wavesProgression);
        (_unitProgression, _syncPvpProgression) = (unitProgression, syncPvpProgression);
        foreach (var grid in Grids) grid.WidgetPool = widgetPool;
    }

    public void Show(
        IReadOnlyList<IUnitModel> whitelistedUnits, OrderedDictionary<GameModeOrRuleSet, List<SandboxBattleOption>>? availableBattles, IReadOnlyList<IUnitModel> machines,
        IReadOnlyList<IUnitModel> bosses)
    {
        // Has to be set before OnGameModeChanged below, which looks up the boards of the mode in
        // it.
        _availableBattles = availableBattles;
        // Also stores the machines, which ShowMachineOfWarDropdown needs further down to decide
        // whether there is anything to choose.
        LoadUnits(false, whitelistedUnits, machines, bosses);
        // Selects the first mode, PvP. This precedes OnAdvanceClosePressed, because ShowPlayers
        // reads the mode to learn whether there is a second player.
        SetOptions(GamemodeDropDown, _gameModes.Select(mode => mode.ToString()));
        SetOptions(SurvivalConfigDropdown, MockedSurvivalConfigurations.GetMockedConfigs().Select(config => config.Id));
        foreach (var dropdown in EnvironmentAbilityDropdowns) SetOptions(dropdown, GetSelectableEnvironmentAbilities().Select(ability => ability.GetStringValue()));
        foreach (var dropdown in EnhancementDropdowns) dropdown.Init();
        ResetAdvancedOptions();
        // The entry without a machine takes index 0, so machine i is found at index i + 1.
        foreach (var dropdown in (Dropdown[])[MachineOfWarPlayer1, MachineOfWarPlayer2]) SetOptions(dropdown, machines.Select(machine => machine.Id).Prepend(WithoutMachine));
        SceneObject.SetActive(true);
        _hotsetCurrentBattle = null;
        OnAdvanceClosePressed();
        // SetOptions selects silently, so the boards, the preview and the visible parts have to be
        // derived from the new mode by this call.
        OnGameModeChanged();
        SetOptions(FakeItemStatsSelectionDropdown, _fakeItemStatsPresets.Select(preset => preset.Label).Prepend(None));
    }

    /// <summary>Takes over the choices of another panel. Has to be called after the panel is shown.</summary>
    /// <param name="controls">The values of <see cref="Controls"/>.</param>
    /// <param name="units">The units of each player.</param>
    public void Restore(IReadOnlyList<object> controls, IReadOnlyList<IReadOnlyList<IUnitModel>> units)
    {
        // ToList fixes the controls before any value is set, so that handlers cannot disturb the
        // walk. Zip pairs by position and stops at the shorter side.
        foreach (var (control, value) in GetControls().ToList().Zip(controls))
        {
            // The casts demand that each value came from the same kind of control at the same
            // position; a list from a panel with another layout would throw here.
            if (control is Toggle toggle) toggle.On = (bool)value;
            else if (control is Dropdown dropdown) dropdown.Index = (int)value;
            else
            {
                var field = (InputField)control;
                field.Text = (string)value;
                // Handlers of Ended take the text over into their own state. A restored "3" in the
                // field of a SandboxEnhancementDropdown, for example, becomes its stack of 3
                // through HandleStackChanged.
                field.Ended.Send(field.Text);
            }
        }
        // The picks come after the controls, because a toggle that leads to LoadUnits empties
        // them. They are cleared first since SelectUnits appends.
        foreach (var picks in _hotseatUnitsPlayers) picks.Clear();
        SelectUnits(units);
    }

    /// <summary>Offers other units. All picks are removed.</summary>
    public void LoadUnits(bool isRealUnits, IReadOnlyList<IUnitModel> whitelistedUnits, IReadOnlyList<IUnitModel> machines, IReadOnlyList<IUnitModel> bosses)
    {
        (_isRealUnits, _whitelistedUnits, _machines, _bosses) = (isRealUnits, whitelistedUnits, machines, bosses);
        // The old picks are models from the previous offer, so they go before the grids are filled
        // with the new ones.
        foreach (var picks in _hotseatUnitsPlayers) picks.Clear();
        HotseatEligibleHeroesContainerPlayer1.Load(whitelistedUnits, MarkPicksOf(0));
        // Bosses are offered to the second player alone. SelectUnits builds its lists by the same
        // rule, and both must agree, or a restored pick could be missing from the grid.
        HotseatEligibleHeroesContainerPlayer2.Load([.. whitelistedUnits, .. bosses], MarkPicksOf(1));
        RefreshUnitAmountsAndEnhancements();
    }

    /// <summary>Offers other units. Picks that are still offered stay.</summary>
    public void ReloadUnits(bool isRealUnits, IReadOnlyList<IUnitModel> whitelistedUnits, IReadOnlyList<IUnitModel> machines, IReadOnlyList<IUnitModel> bosses)
    {
        // Copies the inner lists too, because LoadUnits clears those very lists; a copy of the
        // outer list alone would end up with empty picks.
        List<List<IUnitModel>> picks = [.. _hotseatUnitsPlayers.Select(units => units.ToList())];
        LoadUnits(isRealUnits, whitelistedUnits, machines, bosses);
        // Finds the picks again by id among the new models, so a unit picked at level 10 comes
        // back at the level now offered.
        SelectUnits(picks);
    }

    public void ResetAdvancedOptions()
    {
        // Resets the environment abilities without raising change handlers. Index 0 is
        // TriggeredAbilityType.None, the first entry of GetSelectableEnvironmentAbilities.
        EnvironmentAbilityLevelInput.SetSilently("1");
        foreach (var dropdown in EnvironmentAbilityDropdowns) dropdown.SetSilently(0);
    }

    public void Hide()
    {
        // The preview is a texture made for this panel, so it is destroyed here and not just
        // hidden. The picks stay until the next Show loads units.
        UnloadCurrentMapPreview();
        foreach (var grid in Grids) grid.Clear();
        SceneObject.SetActive(false);
    }

    // The choice of units

    public void ClearUnits1() => ClearUnits(0);
    public void ClearUnits2() => ClearUnits(1);
    /// <summary>
    /// Just remembers the wish; the items are generated in OnStartHotseat.
    /// </summary>
    public void HandleOnToggleGenerateItemsOnUnits(bool isOn) => _generateItemsOnUnits = isOn;

    private void ClearUnits(int player)
    {
        _hotseatUnitsPlayers[player].Clear();
        RefreshUnitAmountsAndEnhancements();
    }

    private void ToggleUnit(int player, IUnitModel unit)
    {
        // Remove returns false for a unit that is not picked, which is then added at the end. With
        // A, B and C picked, tapping B leaves A, C, and tapping it again gives A, C, B, which also
        // moves the units to other enhancement slots.
        if (!_hotseatUnitsPlayers[player].Remove(unit)) _hotseatUnitsPlayers[player].Add(unit);
        RefreshUnitAmountsAndEnhancements();
    }

    /// <summary>
    /// Appends to the present picks, so callers clear them first. There may be no more lists than
    /// players.
    /// </summary>
    private void SelectUnits(IReadOnlyList<IReadOnlyList<IUnitModel>> selected)
    {
        for (var player = 0; player < selected.Count; player++)
        {
            var offered = player == 0 ? _whitelistedUnits : [.. _whitelistedUnits, .. _bosses];
            // Replaces each unit by the offered model with the same id. One that is no longer
            // offered becomes null and is dropped by OfType, so later picks move up.
            _hotseatUnitsPlayers[player].AddRange(selected[player].Select(unit => offered.FirstOrDefault(known => known.Id == unit.Id)).OfType<IUnitModel>());
        }
        RefreshUnitAmountsAndEnhancements();
    }

    /// <summary>
    /// The delegate looks into the list each time it runs, so a refresh shows the current picks
    /// without loading the grid again.
    /// </summary>
    private Action<HeroWidget, IUnitModel> MarkPicksOf(int player) => (widget, unit) => widget.SetSelectionVisibility(_hotseatUnitsPlayers[player].Contains(unit));

    /// <summary>
    /// Has to run after every change of the picks, as nothing here observes the lists.
    /// </summary>
    private void RefreshUnitAmountsAndEnhancements()
    {
        foreach (var (label, names, picks) in ((TextLabel, TextLabel, List<IUnitModel>)[])[
            (HotseatAmountOfUnitsPlayer1, PickedNamesPlayer1, _hotseatUnitsPlayers[0]), (HotseatAmountOfUnitsPlayer2, PickedNamesPlayer2, _hotseatUnitsPlayers[1])])
        {
            label.Text = $"{picks.Count}/{HotseatMaxUnitsPerPlayer}";
            names.Text = picks.Count > 0 ? string.Join(", ", picks.Select(unit => HudTexts.UnitName(unit.Id))) : "Tap those who shall fight";
        }
        foreach (var grid in Grids) grid.Refresh();
        // Always five names, from the first player's picks alone, as the enhancements are for that
        // player. Picks a and b give a, b, -, -, -.
        List<string> slots = [.. Enumerable.Range(0, HotseatMaxUnitsPerPlayer).Select(i => i < _hotseatUnitsPlayers[0].Count ? _hotseatUnitsPlayers[0][i].Id : "-")];
        foreach (var dropdown in EnhancementDropdowns) dropdown.UpdateUnitNames(slots);
        ShowWhatIsMissing();
    }

    // The choice of the battle

    /// <summary>Returns the chosen mode or the rules of a live match; both are null for an unknown name.</summary>
    public (GameMode? GameMode, SyncPvpRuleSet? RuleSet) GetSelectedGameMode()
    {
        var selected = SelectedText(GamemodeDropDown);
        // Modes are tried first, so a name that existed in both enums would count as a mode.
        // SelectedText yields no valid name when nothing is chosen, and both parts are then null.
        return Enum.TryParse(selected, out GameMode mode) ? (mode, null) : Enum.TryParse(selected, out SyncPvpRuleSet ruleSet) ? (null, ruleSet) : default;
    }

    public void OnGameModeChanged()
    {
        UpdateMapSelection();
        var (mode, ruleSet) = GetSelectedGameMode();
        // Follows UpdateMapSelection, which may have shown or hidden these dropdowns by the board,
        // so after a change of mode the mode has the last word. Rules of a live match always show
        // them, provided that machines exist.
        ShowMachineOfWarDropdown(ruleSet != null || mode?.SupportsMachinesOfWar() == true);
        // While the settings are open they take the place of the players; ShowSettings calls
        // ShowPlayers when they close.
        if (!Settings.SceneObject.ActiveSelf) ShowPlayers();
        SurvivalSettings.SceneObject.SetActive(mode == GameMode.Survival);
        ShowWhatIsMissing();
    }

    public void OnMapChanged() => UpdateSelectedMapFromDropdown();
    public void OnSearchChanged() => UpdateMapSelection();
    public void OnMapLeft() => StepMap(-1);
    public void OnMapRight() => StepMap(1);

    /// <summary>Whether the second player has to pick units, as some modes bring the enemies themselves. The second player's faction can still matter there.</summary>
    private bool NeedsSecondPlayer => HasSecondPlayer && GetSelectedGameMode().GameMode is not (GameMode.GuildBoss or GameMode.Waves or GameMode.TreasureBeach);
    /// <summary>
    /// GameMode is null for the rules of a live match and matches neither value, so those have a
    /// second player.
    /// </summary>
    private bool HasSecondPlayer => GetSelectedGameMode().GameMode is not (GameMode.Survival or GameMode.CampaignEvent);

    private void StepMap(int by)
    {
        var count = LevelDropdown.Options.Count;
        // Wraps around at both ends. Adding count keeps the sum from going negative: with 5
        // boards, a step left from 0 gives (0 - 1 + 5) % 5 = 4, and a step right from 4 gives 0.
        // The check before it avoids a remainder by zero.
        if (count > 0) LevelDropdown.Index = (LevelDropdown.Index + by + count) % count;
    }

    private void UpdateMapSelection()
    {
        var (mode, ruleSet) = GetSelectedGameMode();
        // A mode without an entry gets an empty list, as Waves and TreasureBeach do with the
        // boards of SandboxScreen; the map controls are then hidden.
        var all = _availableBattles!.GetValueOrDefault(ruleSet is { } rules ? rules : new GameModeOrRuleSet(mode)) ?? [];
        // Depends on the unfiltered list, so that the field stays in reach when a search finds
        // nothing.
        MapSearchInputField.SceneObject.SetActive(all.Count > 0);
        var search = MapSearchInputField.Text;
        _availableBattlesShown = all.FindAll(option => option.Id.Contains(search, StringComparison.OrdinalIgnoreCase) || option.Board.BoardId.Contains(search, StringComparison.OrdinalIgnoreCase));
        // Keeps the position and not the board: after a search, index 3 means the fourth entry of
        // the new list.
        UpdateMapDropdown(LevelDropdown.Index);
    }

    private void UpdateMapDropdown(int selectedBoard)
    {
        foreach (var part in (Component[])[LevelDropdown, HotseatMapPreview, MapLeftButton, MapRightButton]) part.SceneObject.SetActive(_availableBattlesShown.Count > 0);
        // An index beyond the shorter list falls back to the first entry.
        SetOptions(LevelDropdown, _availableBattlesShown.Select(option => option.Id), selectedBoard >= 0 && selectedBoard < _availableBattlesShown.Count ? selectedBoard : 0);
        // Needed because SetOptions selects silently and would otherwise leave the previous board
        // as the current battle.
        UpdateSelectedMapFromDropdown();
    }

    private void UpdateSelectedMapFromDropdown()
    {
        // Gives null for an empty list, which also clears the earlier choice.
        _hotsetCurrentBattle = _availableBattlesShown.ElementAtOrDefault(LevelDropdown.Index);
        // Comes before the return below, so that the hint is updated even when no board can be
        // drawn.
        ShowWhatIsMissing();
        if (_hotsetCurrentBattle is not { } option || Globals.Get().currentKalnUniverse is not { } universe || universe.GetBoard(option.Board.BoardId) is not { } board) return;
        // When the board itself is changed, its starting places decide whether a machine can be
        // chosen.
        ShowMachineOfWarDropdown(board.HasMachineOfWarPosition(option.Board.SpawnpointSet));
        // Must run before the new texture is assigned, as the old one could not be reached for
        // destruction afterwards.
        UnloadCurrentMapPreview();
        HotseatMapPreview.Texture = BoardPreview.Create(board, option.Board.SpawnpointSet, universe);
    }

    private void UnloadCurrentMapPreview()
    {
        if (HotseatMapPreview.Texture is { } texture) EngineObject.Destroy(texture);
        // Clearing the reference keeps a second call from destroying the same texture again.
        HotseatMapPreview.Texture = null;
    }

    /// <summary>Shows or hides the choice of a machine of war, which is always hidden if there are no machines.</summary>
    private void ShowMachineOfWarDropdown(bool show)
    {
        foreach (var dropdown in (Dropdown[])[MachineOfWarPlayer1, MachineOfWarPlayer2]) dropdown.SceneObject.SetActive(show && _machines.Count > 0);
    }

    // Further settings

    public void OnAdvanceOpenPressed() => ShowSettings(true);
    public void OnAdvanceClosePressed() => ShowSettings(false);

    private void ShowSettings(bool show)
    {
        Settings.SceneObject.SetActive(show);
        AdvanceCloseButton.SceneObject.SetActive(show);
        AdvanceOpenButton.SceneObject.SetActive(!show);
        MapContainer.SceneObject.SetActive(!show);
        // The else belongs to the if, not to the loop: closing the settings brings back the
        // players that the mode needs.
        if (show) foreach (var player in (Component[])[Player1Container, Player2Container]) player.SceneObject.SetActive(false);
        else ShowPlayers();
    }

    private void ShowPlayers()
    {
        Player1Container.SceneObject.SetActive(true);
        Player2Container.SceneObject.SetActive(HasSecondPlayer);
        // The first player's area begins at half the height when the second one is shown, and
        // otherwise reaches down to the bottom.
        Player1Container.AnchorMin = new(0, HasSecondPlayer ? 0.5f : 0);
    }

    /// <summary>
    /// None has to stay first, because index 0 is what a reset selects.
    /// </summary>
    private static OrderedSet<TriggeredAbilityConfigId> GetSelectableEnvironmentAbilities() =>
    [
        TriggeredAbilityType.None, .. StaticBattleRules.TriggeredAbility.GetGuildWarBuffAbilityTypes().Select(type => (TriggeredAbilityConfigId)type),
        TriggeredAbilityType.EnvStartProtection, TriggeredAbilityType.EnvEndBombardment, .. StaticBattleRules.TriggeredAbility.GetDefaultVariations(TriggeredAbilityType.EnvAllyAndEnemyNpcs),
        .. StaticBattleRules.TriggeredAbility.GetDefaultVariations(TriggeredAbilityType.EnvFactionSummons),
    ];

    public void OnStartHotseat()
    {
        // Without a config nothing happens at all, so no items are generated for a battle that
        // does not start.
        if (GetSandboxBattleConfig() is not { } config) return;
        if (_generateItemsOnUnits)
            foreach (var picks in _hotseatUnitsPlayers) _unitProgression.Cheat_GenerateItemsToUnits([.. picks.Select(unit => unit.Id)], ItemRarity.Uncommon, 1);
        _startSandboxBattle?.Invoke(config);
    }

    /// <summary>
    /// The range check covers an empty dropdown, whose index points at no option.
    /// </summary>
    private static string SelectedText(Dropdown dropdown) => dropdown.Index >= 0 && dropdown.Index < dropdown.Options.Count ? dropdown.Options[dropdown.Index] : "";

    /// <summary>
    /// The options are evaluated after Clear, so the query must not read from this dropdown's own
    /// Options. No handler runs; callers update whatever depends on the choice.
    /// </summary>
    private static void SetOptions(Dropdown dropdown, IEnumerable<string> options, int selected = 0)
    {
        dropdown.Options.Clear();
        dropdown.Options.AddRange(options);
        dropdown.SetSilently(selected);
    }
}
