/*
 * Keeps track of the unit in the player's hand and of the line-up on the board, and shows which
 * objectives that line-up meets. Tapping a card brings its unit into the hand and out of the
 * line-up; placing the unit adds it again and empties the hand. The cards, the hand panel and the
 * calls to the board work from _currentlySelectedUnit and _currentlyPlacedUnits, so a step that
 * reads one of them has to run after the change it is to show. The objectives also serve as
 * filters, which sort the cards.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The unit in the player's hand, the units on the board, and the objectives that the line-up can meet
public sealed partial class UnitDeploymentHud
{
    /// <summary>The unit in hand; null while the hand is empty.</summary>
    public string? UnitInHand => _currentlySelectedUnit?.ToConfigId();
    public bool HasUnitInHand => _currentlySelectedUnit != null;

    /// <summary>The units that will fight. A unit that was taken off the board to be moved still counts.</summary>
    private List<UnitConfigId> Fighting =>
        _isHandFromBoard && _currentlySelectedUnit is { } moved && _currentlyPlacedUnits.Count(key => !_allUnitModels[key].IsMachineOfWar()) < _maxUnitsPossible
            ? [.. _currentlyPlacedUnits, moved] : _currentlyPlacedUnits;

    public List<IUnitModel> CurrentlyPlacedUnitModels() => _currentlyPlacedUnits.ConvertAll(key => _allUnitModels[key]);

    /// <summary>Puts a unit into the hand and takes it off the board. Its borrowed copy is taken off too, because the two can't fight together.</summary>
    public void PutUnitIntoHand(string unitId)
    {
        if (_disabledInput) return;
        var key = Key(unitId);
        // FindAll collects the copies in a list of its own before RemoveUnit runs. For a borrowed
        // unit the player's own copy is removed, and the other way round.
        foreach (var copy in _units.FindAll(unit => unit.UnitId.PureId == key.PureId && unit.UnitId.IsBorrowed != key.IsBorrowed)) RemoveUnit(copy.UnitId);
        // SetCurrentlySelectedUnit gives up if the unit has no card. A hero may be picked up on
        // the board while the machines' cards are shown, so the tab is changed first.
        if (!_unitWidgets.ContainsKey(key)) SwitchTab();
        // This comes before the unit leaves _currentlyPlacedUnits: TellHand, which is called on
        // the way, looks there to choose the hint ending in _Placed for a unit lifted off the
        // board.
        SetCurrentlySelectedUnit(key);
        MarkAsFree(key);
        // Remove returns true if the unit stood on the board, and Fighting relies on that. With
        // room for 5 heroes, lifting one of 5 leaves 4, and Fighting still gives 5. Once another
        // hero has taken the free place, the one in hand is no longer added.
        _isHandFromBoard = _currentlyPlacedUnits.Remove(key);
        UpdateUnitHealthPreview(key.PureId, added: false);
        UpdateUnitWidgetEffect(key);
        UpdateAfterPlacing();
    }

    /// <summary>
    /// Empties the hand without touching the line-up, so a unit that was lifted off the board stays
    /// off it. EmptyHand, in contrast, leaves the outcome to the board.
    /// </summary>
    public void ClearHand()
    {
        if (_disabledInput || !HasUnitInHand) return;
        SetCurrentlySelectedUnit(null);
        UpdateAfterPlacing();
    }

    /// <returns>Whether the unit may be placed on the board.</returns>
    public bool TryMarkUnitAsPlaced(string unitId, bool isMachineOfWar)
    {
        var key = Key(unitId);
        // The caller's idea of the unit's kind must agree with _unitProgression. The refusals all
        // stand before the first change, so after a result of false the line-up, the hand and the
        // cards are as before.
        if (_disabledInput || isMachineOfWar != _unitProgression.IsMachineOfWar(key.PureId)) return false;
        // Only heroes count towards the limit, and only heroes are held to it. If it is 5, four
        // heroes and a machine leave room for a fifth hero.
        if (!isMachineOfWar && _currentlyPlacedUnits.Count(placed => !_allUnitModels[placed].IsMachineOfWar()) >= _maxUnitsPossible) return false;
        if (_currentlyPlacedUnits.Contains(key) || !IsUnitAllowedForBattle(key)) return false;
        _currentlyPlacedUnits.Add(key);
        // If a unit other than the held one is placed, the hand keeps its unit. The new unit has
        // joined the line-up by now, so whoever is told of the empty hand finds it there.
        if (_currentlySelectedUnit == key) SetCurrentlySelectedUnit(null);
        UpdateUnitHealthPreview(key.PureId, added: true);
        RefreshPlacedUnitWidget(key);
        UpdateAfterPlacing();
        return true;
    }

    public void HandleOnUnitTapped(HeroWidget widget, IUnitModel unit)
    {
        if (_disabledInput) return;
        var key = unit.UnitId;
        if (!IsUnitAllowedForBattle(key)) FlyoutManager?.ShowGenericMessage(ReasonNotAllowed(unit), widget.TooltipAnchor);
        else if (_currentlySelectedUnit == key) ClearHand();
        else PutUnitIntoHand(key.ToConfigId());
    }

    public void HandleOnRemoveAllHeroesPressed()
    {
        if (_disabledInput) return;
        // The loop leaves the list alone and Clear empties it afterwards, because removing a key
        // during the enumeration would throw.
        foreach (var key in _currentlyPlacedUnits)
        {
            MarkAsFree(key);
            UpdateUnitHealthPreview(key.PureId, added: false);
        }
        _currentlyPlacedUnits.Clear();
        // A unit that was only moved counts as well.
        SetCurrentlySelectedUnit(null);
        UpdateButtons();
        UpdateSpecialObjectives();
        UpdateUnitWidgetEffects();
        TryUpdateDifficultyIndicator();
        ShowMedalWidget();
        _callbacksDelegate?.RemoveAllDeployedUnits();
    }

    /// <summary>Finds the key for an ID from the board, which is a text and may lack parts of the key.</summary>
    private UnitConfigId Key(string unitId)
    {
        foreach (var key in _allUnitModels.Keys)
            if (key.ToConfigId() == unitId) return key;
        return unitId;
    }

    private void SetCurrentlySelectedUnit(UnitConfigId? key)
    {
        if (key is { } wanted)
        {
            // Without a card the call ends after changing the tab: the previous unit stays in
            // hand, and OnUnitInHand isn't called.
            if (!_unitWidgets.ContainsKey(wanted))
            {
                SwitchTab();
                return;
            }
            _unitInHandPreview!.Load(_unitModels[wanted], HandleOnUnitInHandTapped, ButtonSoundGlobalConfigType.General);
            // The preview has no mark for removal, because that one means that the hero is on the board.
            _unitInHandPreview.SetRemoveMarkerVisibility(false);
            _inHandName.Text = HudTexts.UnitName(wanted.PureId).ToUpperInvariant();
        }
        _inHand.SetActive(key != null);
        // The old key is kept because two cards change, the one leaving the hand and the one
        // entering it. Both are updated after the field is set, so that they show the new state.
        var previous = _currentlySelectedUnit;
        _currentlySelectedUnit = key;
        TellHand(isPlaceMarked: false);
        if (previous is { } before) UpdateUnitWidgetEffect(before);
        if (key is { } now) UpdateUnitWidgetEffect(now);
        // Choosing the held unit again refreshes the panel but isn't reported. An empty hand is
        // reported as null and false.
        if (previous != key) _callbacksDelegate?.OnUnitInHand(key?.ToConfigId(), key is { PureId: var id } && _unitProgression.IsMachineOfWar(id));
    }

    /// <summary>Tells what can be done with the unit in the player's hand.</summary>
    /// <param name="isPlaceMarked">Whether the keys have marked a place for it, which the next enter confirms.</param>
    public void TellHand(bool isPlaceMarked)
    {
        if (_currentlySelectedUnit is not { } held) return;
        var hint = _allUnitModels[held].IsMachineOfWar() ? "UI/DeploymentHud_InHand_Machine" : "UI/DeploymentHud_InHand";
        // A marked place outranks the line-up. A machine with a marked place gets
        // UI/DeploymentHud_InHand_Machine_Marked, a hero who is still in the line-up
        // UI/DeploymentHud_InHand_Placed.
        _inHandHint.Text = HudTexts.Get(isPlaceMarked ? hint + "_Marked" : _currentlyPlacedUnits.Contains(held) ? hint + "_Placed" : hint);
    }

    private void SetupUnitInHandPreview()
    {
        if (_unitInHandPreview != null) return;
        _unitInHandPreview = _widgetPool.GetInstance(GuiId, HeroWidgetTemplate, PreviewContainer);
        Pieces.At(_unitInHandPreview, Align.MiddleCenter, 0, 0, HeroWidgetView.Width, HeroWidgetView.Height).Transform.LocalScale = new(InHandWidth / HeroWidgetView.Width);
    }

    /// <summary>Empties the hand. A unit that was taken off the board returns to its place.</summary>
    private void EmptyHand()
    {
        // Only passes the wish on. The hand and the line-up change when the board answers through
        // the public methods.
        if (!_disabledInput) _callbacksDelegate?.OnHandCancelled();
    }

    public void HandleOnUnitInHandTapped(HeroWidget widget, IUnitModel unit) => EmptyHand();

    private void RemoveUnit(UnitConfigId key)
    {
        _callbacksDelegate?.RemoveUnit(key.ToConfigId());
        _currentlyPlacedUnits.Remove(key);
        UpdateUnitHealthPreview(key.PureId, added: false);
        RefreshPlacedUnitWidget(key);
        UpdateAfterPlacing();
    }

    private void UpdateAfterPlacing()
    {
        UpdateButtons();
        UpdateSpecialObjectives();
        TryUpdateDifficultyIndicator();
        ShowMedalWidget();
    }

    /// <summary>
    /// Gives the card the look of a unit off the board, including the event and campaign marks that
    /// RefreshPlacedUnitWidget hides. It doesn't read the line-up, so it may run before the unit is
    /// taken out of it.
    /// </summary>
    private void MarkAsFree(UnitConfigId key)
    {
        if (!_unitWidgets.TryGetValue(key, out var widget)) return;
        if (_gameModeSpecificOptions is { } options)
        {
            widget.SetSpecialEventMarkerVisibility(options.linearHeroEvent is { } hero && key.PureId == hero.HeroId);
            widget.SetSpecialCampaignMarkerVisibility(options.IsUnitRequired(key.PureId));
        }
        widget.SetRemoveMarkerVisibility(false);
        widget.SetAliveVisibility(true);
    }

    private void RefreshPlacedUnitWidget(UnitConfigId key)
    {
        if (!_unitWidgets.TryGetValue(key, out var widget)) return;
        if (_gameModeSpecificOptions?.linearHeroEvent is { } hero && key.PureId == hero.HeroId) widget.SetSpecialEventMarkerVisibility(false);
        if (_gameModeSpecificOptions?.IsUnitRequired(key.PureId) == true) widget.SetSpecialCampaignMarkerVisibility(false);
        // The card keeps its colours: by them the figure on the board is found.
        widget.SetRemoveMarkerVisibility(_currentlyPlacedUnits.Contains(key));
        UpdateUnitWidgetEffect(key);
    }

    private void RefreshPlacedUnitWidgetsEffects()
    {
        foreach (var key in _unitModels.Keys) RefreshPlacedUnitWidget(key);
    }

    /// <summary>Shows on the card how much health the unit will regain at the start of the battle, while it stands on the board.</summary>
    private void UpdateUnitHealthPreview(string unitId, bool added)
    {
        // Placing a unit also needs its entry in regenerated, which is read further down without
        // another check. Taking it away doesn't.
        if (_gameModeSpecificOptions?.machinesOfWarEvent is not { RegeneratedUnitsRemainingHealthAfterBattleStart: { } regenerated } section
            || section.UnitsHealth?.GetValueOrDefault(unitId) is not { } health || added && !regenerated.ContainsKey(unitId)) return;
        List<MachineOfWarEventEnhancementType>? enhancements = null;
        section.UnitEnhancements?.TryGetValue(unitId, out enhancements);
        // The list belongs to the section and is changed in place, even if the unit has no card at
        // the moment; a list created here reaches only the card. Add doesn't look for duplicates,
        // so a placement must be followed by a removal before the next one. Removing a missing
        // entry changes nothing.
        if (added) (enhancements ??= []).Add(MachineOfWarEventEnhancementType.Regeneration);
        else enhancements?.Remove(MachineOfWarEventEnhancementType.Regeneration);
        // The cards of the other tab exist only when that tab is open.
        if (!_unitWidgets.TryGetValue(Key(unitId), out var widget)) return;
        if (added)
        {
            widget.LoadHealthPreview(health.MaxHealth, health.RemainingHealth);
            widget.UpdateHealthPreview(regenerated[unitId], animate: true);
        }
        else widget.HideHealthPreview();
        widget.ShowMowEnhancements(enhancements);
    }

    private string ReasonNotAllowed(IUnitModel unit)
    {
        var (options, id) = (_gameModeSpecificOptions, unit.Id);
        // The first match decides, so the order is the priority: a unit listed both for too little
        // power and for the wrong alliance gets the message about power. Without options the list
        // checks come out false, which leaves health, borrowing and the general message about
        // factions.
        return options?.wavesRestrictions?.UnitsWithoutEnoughPower?.Contains(id) == true ? Pieces.TermOf(KalnLocalization.Ui.Waves_DeploymentHud_NotEnoughPower)
            : options?.wavesRestrictions?.UnitsOfWrongGrandAlliance?.Contains(id) == true ? Pieces.TermOf(KalnLocalization.Ui.Waves_DeploymentHud_WrongGrandAlliance)
            : options?.TreasureBeachRestrictions?.UnitsOfWrongGrandAlliance?.Contains(id) == true ? Pieces.TermOf(KalnLocalization.Ui.TreasureBeach_DeploymentHud_WrongGrandAlliance)
            : options?.linearHeroEvent?.UnitsOfWrongFaction?.Contains(id) == true || options?.survival?.UnitsOfWrongFaction?.Contains(id) == true
                || options?.legendaryEvent?.UnitsOfWrongFaction?.Contains(id) == true ? Pieces.TermOf(KalnLocalization.Ui.LinearHeroEvent_DeploymentHud_WrongFaction)
            : options?.guildWars?.ExhaustedUnits?.Contains(id) == true ? Pieces.TermOf(KalnLocalization.GuildWars.DeploymentHud_ExhaustedUnitClicked_Flyout)
            : GetHealth(id) is { RemainingHealth: 0 } ? Pieces.TermOf(KalnLocalization.MachinesOfWar.DeploymentHud_DeadUnitClicked_Flyout)
            : IsUnitBorrowedWithoutEffect(unit) ? Pieces.TermOf(KalnLocalization.CampaignEvent.Deploy_BorrowedUnitHasNoEffect_Flyout)
            : Pieces.TermOf(KalnLocalization.Ui.BattleUnitDeploymentHud_CampaignRequiredFactions_Flyout);
    }

    // Objectives, which also filter the cards

    public void HandleOnToggleAllFiltersTapped()
    {
        _hideAllFilters = !_hideAllFilters;
        ShowSpecialObjectives(resetFilters: false);
    }

    private void SetupSpecialObjectives(List<GameModeSpecificUnitDeploymentHudOptions.BattleObjectiveInfo> objectives, bool isLegendary)
    {
        ObjectivesRow.SceneObject.SetActive(true);
        (_isLegendary, _specialObjectives) = (isLegendary, objectives);
        if (objectives == null) return;
        // Finished objectives come first, and within both groups those that the choice of units
        // doesn't affect. The result is stored in an array, because a lazy query would read the
        // list only after Clear had emptied it.
        GameModeSpecificUnitDeploymentHudOptions.BattleObjectiveInfo[] sorted =
            [.. objectives.OrderBy(info => info.IsFinished ? 0 : 1).ThenBy(info => ObjectivesBattleQuery.IsBattleObjectiveAffectedByUnitsUsed(info.BattleObjective) ? 1 : 0)];
        objectives.Clear();
        objectives.AddRange(sorted);
        ShowSpecialObjectives(resetFilters: true);
    }

    private void ShowSpecialObjectives(bool resetFilters)
    {
        ArrangeFilterToggle();
        FilterButtonOn.SetActive(!_hideAllFilters);
        FilterButtonOff.SetActive(_hideAllFilters);
        for (var i = 0; i < SpecialObjectiveElements.Length; i++)
        {
            // The number of widgets is fixed, so those without an objective are hidden, and
            // objectives beyond the last widget don't appear.
            if (_hideAllFilters || _specialObjectives == null || i >= _specialObjectives.Count)
            {
                SpecialObjectiveElements[i].Hide();
                continue;
            }
            var info = _specialObjectives[i];
            SpecialObjectiveElements[i].Show(
                info.BattleObjective, info.IsFinished, !info.IsFinished && ObjectivesBattleQuery.IsBattleObjectiveAffectedByUnitsUsed(info.BattleObjective),
                BattleObjectiveShouldBeCheckedOff(info), _isLegendary, OnObjectiveFilterChanged, resetFilters);
        }
    }

    private void UpdateSpecialObjectives()
    {
        if (_specialObjectives == null) return;
        foreach (var widget in SpecialObjectiveElements)
            if (widget.CurrentObjective is { } objective && _specialObjectives.Find(info => info.BattleObjective.Equals(objective)) is { } info)
                widget.SetChecked(BattleObjectiveShouldBeCheckedOff(info));
    }

    private bool BattleObjectiveShouldBeCheckedOff(GameModeSpecificUnitDeploymentHudOptions.BattleObjectiveInfo info) =>
        info.IsFinished || IsSpecialObjectiveEnabledWithCurrentUnits(info.BattleObjective);

    /// <summary>
    /// An empty board meets no objective, whatever the query would say about an empty list. The
    /// unit in hand doesn't count, even if it was only lifted to be moved.
    /// </summary>
    private bool IsSpecialObjectiveEnabledWithCurrentUnits(BattleObjective objective) =>
        _currentlyPlacedUnits.Count > 0 && ObjectivesBattleQuery.IsBattleObjectiveAffectedByUnitsUsed(objective)
        && ObjectivesBattleQuery.IsBattleObjectiveReached(objective, new() { Units = CurrentlyPlacedUnitModels() });

    /// <summary>Whether the line-up can still meet all its objectives when this unit joins.</summary>
    private bool KeepsObjectives(IUnitModel unit) => _specialObjectives?.TrueForAll(info =>
        info.IsFinished || !IsSpecialObjectiveEnabledWithCurrentUnits(info.BattleObjective) || ObjectivesBattleQuery.IsUnitValidForBattleObjective(info.BattleObjective, unit)) != false;

    private void OnObjectiveFilterChanged(BattleObjective? objective, bool isOn)
    {
        // An objective is listed once at most. Remove takes out a single entry, so a second one
        // would go on filtering after the filter is switched off.
        if (!isOn) _filteringObjectives.Remove(objective!);
        else if (!_filteringObjectives.Contains(objective!)) _filteringObjectives.Add(objective!);
        UpdateUnitWidgetEffects();
        SortUnitWidgets();
    }

    /// <summary>The heroes for the tooltip, beginning with those who fit the objective.</summary>
    private List<DynamicTooltipUnitGrid.UnitData> FindHeroesFor(BattleObjective objective) =>
    [
        .. _unitModels.Values.Select(unit => new DynamicTooltipUnitGrid.UnitData(unit.Id, IsGreyedOut: !ObjectivesBattleQuery.IsUnitValidForBattleObjective(objective, unit)))
            .OrderBy(unit => unit.IsGreyedOut),
    ];

    /// <summary>
    /// Without a chosen filter TrueForAll returns true, so every unit fits.
    /// </summary>
    private bool DoesUnitSatisfyAllFilters(IUnitModel unit) => _filteringObjectives.TrueForAll(objective => ObjectivesBattleQuery.IsUnitValidForBattleObjective(objective, unit));

    private void SortUnitWidgets()
    {
        SortUnitsInPlace(_units);
        // Each card in turn is moved behind its siblings, which leaves them in the order of
        // _units. If A, B, C is to become C, A, B, the steps give A B C, then B C A, then C A B.
        foreach (var unit in _units)
            if (_unitWidgets.TryGetValue(unit.UnitId, out var widget)) widget.Transform.SiblingIndex = int.MaxValue;
    }
}
