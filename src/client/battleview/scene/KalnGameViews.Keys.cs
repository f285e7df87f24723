using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// Keys that replace taps of the player
public sealed partial class KalnGameViews
{
    internal static void ListenToKeys()
    {
        RunningBattle.LeadsHeroes = static () => FindViews()?.AreHeroesLedByKeys == true;
        RunningBattle.PlacesHero = static () => FindViews()?.FindPlacesForHand().Count > 0;
        RunningBattle.HoldsNewcomer = static () => FindViews()?.UnitToPlace is { IsNew: true };
        RunningBattle.ChooseNextUnit = static isBack => FindViews()?.ChooseNextUnit(isBack);
        RunningBattle.MarkNext = static by => FindViews()?.MarkNext(by);
        RunningBattle.ListenToLetters = static isBack => FindViews()?.ListenToLetters(isBack);
        RunningBattle.TapAbility = static index => FindViews()?.TapAbility(index);
        RunningBattle.AnswerEnter = static () => FindViews()?.AnswerEnter() == true;
    }

    private static KalnGameViews? FindViews() => SceneObject.FindAll<KalnMainView>().FirstOrDefault(static it => it.GameViews != null)?.GameViews;

    /// <summary>Whether keys control the heroes. If not, they move between buttons: before and after the battle, during a draft, while the computer plays, and in menus over the battle.</summary>
    private bool AreHeroesLedByKeys => !IsInspectOnly && !IsPaused && !IsAutoPlayActive && !_hud.Drafting && (_visualBattleQuery.IsBattleStarted() || _visualBattleQuery.IsBattleFinished()) && !IsBattleOver()
        && Globals.Get()?.menuSystems?.IsPopupOpen != true;

    private bool TakesKeys => AreHeroesLedByKeys && Devices.Fingers.Count == 0 && _visualBattleQuery.IsBattleStarted() && _visualBattleQuery.IsHumanPlaying();
    private (bool IsMachine, AxialCoordinate? Home, bool IsNew)? UnitToPlace => (_unitSelectionFsm.CurrentState as UnitDeployment.UnitDeploymentState)?.InHand;

    /// <summary>The place that the arrow keys have marked for the unit in the player's hand.</summary>
    private Vector3? _markedPlace;

    /// <summary>The enemy whom a key has chosen without a hero, and the state that describes him.</summary>
    private (IEntity Enemy, ISelectionState? State)? _inspected;

    /// <summary>The enemy who comes before all others, because a tutorial has asked for him.</summary>
    private IEntity? _askedFor;

    /// <summary>The state in which a key has told that the selected hero, the last one, can still act.</summary>
    private ISelectionState? _toldWhoIsLeft;

    /// <summary>The steps of tutorials to whose heroes and enemies a key has already led.</summary>
    private Tutorial.TutorialPart? _followedToHero, _followedToEnemy;

    private void ListenToLetters(bool isBack)
    {
        foreach (var letter in (ReadOnlySpan<Key>)[Key.A, Key.R, Key.T])
            if (Devices.KeyPressed(letter) && _hud.FindButton(letter) is { ActiveAndEnabled: true } button && GoldButton.GetFreePlace(button) is { } place) EventRouter.TapAt(place);
        if (Devices.KeyPressed(Key.E)) LookAtNextEnemy(isBack);
    }

    /// <summary>
    /// Aims at the next enemy as a tap would do. Those within the selected hero's reach come first, and the nearest of them before the others. The rest, and all enemies while no hero is selected, are only described. An enemy at whom a tutorial points comes before everybody else.
    /// </summary>
    private void LookAtNextEnemy(bool isBack)
    {
        if (!TakesKeys) return;
        var hero = SelectedHero;
        var from = FindTile(hero)?.Position ?? default;
        List<(IEntity Unit, TileView Tile)> enemies = [];
        foreach (var view in _unitViews.Values)
            if (!view.IsFriend && _state.Get(view.Id) is { } enemy && enemy.IsEnemy(CurrentPlayerEntityId, _state) && !enemy.IsSteppable() && FindTile(enemy) is { } tile && _input.FindGround(tile.Position) != null) enemies.Add((enemy, tile));
        if (enemies.Count == 0) return;
        var last = hero == null ? Inspected : AimedAt;
        if (last == null) _askedFor = null;
        if (FollowTutorial(ref _followedToEnemy, id => enemies.Exists(it => it.Unit.Id == id)) is { } asked) (last, _askedFor) = (null, _state.Get(asked));
        // Without a hero they come from left to right.
        enemies = [.. enemies.OrderBy(it => it.Unit != _askedFor).ThenBy(it => hero != null && FindAim(hero, _state.Get(it.Tile.Id)!, null) == null)
            .ThenBy(it => hero != null ? Vector3.DistanceSquared(it.Tile.Position, from) : _stage.Camera.MainCamera.WorldToScreen(it.Tile.Position).X)];
        var at = enemies.FindIndex(it => it.Unit == last);
        var (next, place) = enemies[at < 0 ? isBack ? enemies.Count - 1 : 0 : (at + (isBack ? enemies.Count - 1 : 1)) % enemies.Count];
        LookAt(hero, next, _state.Get(place.Id)!, FindChosenTile());
    }

    private IEntity? SelectedHero => _visualBattleQuery.SelectedUnit is { } unit && unit.IsUnit() && _visualBattleQuery.IsControlledByCurrentPlayer(unit) ? unit : null;

    private IEntity? Inspected => _inspected is var (enemy, state) && state == _unitSelectionFsm.CurrentState ? enemy : null;

    /// <summary>The unit at which the selected hero aims, or the enemy who was found to be out of reach.</summary>
    private IEntity? AimedAt => _stateMachineActions.BoardSelection is var selection && (selection.MarkedTarget ?? selection.AskedTarget ?? selection.Unreachable?.Enemy) is { } target ? _visualBattleQuery.ClickableUnit(target) : null;

    private void LookAt(IEntity? hero, IEntity enemy, IEntity place, IEntity? chosen)
    {
        var canAim = hero != null && FindAim(hero, place, null) != null;
        // The enemy's reach, about which the tutorial speaks, is shown only without a selected hero.
        if (!canAim && _visualBattleQuery.IsAskedToMeetEnemy()) hero = null;
        if (hero == null)
        {
            _unitSelectionFsm.InspectEnemy(enemy);
            _inspected = (enemy, _unitSelectionFsm.CurrentState);
            return;
        }
        if (canAim && TryAim(hero, place, chosen)) return;
        // What was marked before must not wait for the next enter while somebody else is described.
        if (hero.DidAttack()) _unitSelectionFsm.OwnUnit_DidntMove_DidAttack_UnitSelected(hero, false);
        else if (hero.DidFinishMoving()) _unitSelectionFsm.OwnUnit_Moved_DidntAttack_UnitSelected(hero, false);
        else _unitSelectionFsm.OwnUnit_DidntMove_DidntAttack_UnitSelected(hero, false);
        _stateMachineActions.ShowUnreachable(hero, enemy);
    }

    /// <summary>Finds the unit at which a tutorial points. Each step leads a key there only once, because the player may want to choose somebody else.</summary>
    /// <param name="followed">The last step that has led there.</param>
    /// <param name="canChoose">Whether the key can choose this unit now.</param>
    private EntityId? FollowTutorial(ref Tutorial.TutorialPart? followed, Predicate<EntityId> canChoose)
    {
        if (Globals.Get()?.tutorialManager?.FindAsked() is not var (step, element) || step == followed || _unitViews.Values.FirstOrDefault(it => it.Transform == element.Transform) is not { } unit || !canChoose(unit.Id)) return null;
        followed = step;
        return unit.Id;
    }

    /// <summary>Taps the ability's button. An enemy who was aimed at stays so if the ability can reach him.</summary>
    private void TapAbility(int index)
    {
        var hud = SceneObject.FindAll<KalnAbilitySelectionHud>().FirstOrDefault(static it => it.ActiveAndEnabled);
        if (hud?.Buttons.ElementAtOrDefault(index)?.Get<Button>() is not { } button || GoldButton.GetFreePlace(button) is not { } place) return;
        var selection = _stateMachineActions.BoardSelection;
        var (hero, target, chosen) = (SelectedHero, AimedAt, FindChosenTile());
        EventRouter.TapAt(place);
        if (!TakesKeys || hero == null || target == null || hero != SelectedHero || (selection.MarkedTarget ?? selection.AskedTarget) != null) return;
        if (target.IsEnemy(hero, _state) && selection.SelectedAbility?.ActiveAbility is { IsEnemyTargeting: true } && FindTile(target) is { } tile) LookAt(hero, target, _state.Get(tile.Id)!, chosen);
    }

    /// <summary>Answers the enter key while nothing is marked on the board. Otherwise a player who expects an attack would end the turn.</summary>
    private bool AnswerEnter()
    {
        if (!TakesKeys || Globals.Get()?.tutorialManager?.FindAskedButton() is { } asked && GoldButton.GetFreePlace(asked) != null) return false;
        if (FollowRing() || Globals.Get()?.tutorialManager?.TakeEnterKey() == true) return true;
        var selection = _stateMachineActions.BoardSelection;
        var isAnybodyLeft = _visualBattleQuery.GetUsableUnitsFor(CurrentPlayerEntityId).Count > 0;
        // Even while an enemy is described, the panel says that enter uses an ability of this kind.
        var isForHimself = selection.SelectedAbility is { IsRegularAttack: false } own && FindSign(own) is { State: KalnAbilitySelectionHud.AbilityState.Confirmable };
        if (Inspected is { } inspected && isAnybodyLeft) _stateMachineActions.FlyoutUnreachable(null, inspected);
        else if (selection.Unreachable is var (enemy, _) && !isForHimself) _stateMachineActions.FlyoutUnreachable(SelectedHero, enemy);
        else if ((selection.MarkedTarget ?? selection.AskedTarget) != null || selection.SelectedAbility is not { IsRegularAttack: false } ability || selection.SelectedUnit is not { } unit || !TryUse(ability, unit))
            // The key may have been meant for the blow that is still being shown. The question about the end of the turn has a key of its own.
            return isAnybodyLeft && (!IsUpToDate || _hud.EndTurnButton.IsInConfirmationMode || GoOnToWhoIsLeft());
        return true;
    }

    /// <summary>Whoever presses enter again and again comes to each hero who can still act, and is told so of the last one. Only then the key leads to the end of the turn.</summary>
    private bool GoOnToWhoIsLeft()
    {
        var last = _visualBattleQuery.SelectedUnit;
        if (ChooseNextUnit(isBack: false, wraps: last?.HasActionLeft() != true)) return true;
        if (last == null || _toldWhoIsLeft == _unitSelectionFsm.CurrentState) return false;
        _toldWhoIsLeft = _unitSelectionFsm.CurrentState;
        _stateMachineActions.FlyoutStillActs(last);
        return true;
    }

    /// <summary>Chooses the hero, aims at the enemy or marks the tile in the ring of a tutorial, since enter confirms what is marked in gold.</summary>
    /// <returns>False if there is no ring, if it only warns of somebody, or if whoever is in it has been chosen already.</returns>
    private bool FollowRing()
    {
        if (Globals.Get()?.tutorialManager is not { } lessons || lessons.FindAsked() is not var (step, element) || step.IsWarning) return false;
        if (element.TypeId == TutorialType.MovementTile)
            return SelectedHero is { } walker && _tileViews.Values.FirstOrDefault(it => it.Transform == element.Transform) is { } tile && _state.Get(tile.Id) is { } goal && TryMark(walker, goal);
        if (_unitViews.Values.FirstOrDefault(it => it.Transform == element.Transform) is not { } unit || unit.Id == SelectedHero?.Id || unit.Id == AimedAt?.Id) return false;
        if (unit.IsFriend)
        {
            _followedToHero = null;
            ChooseNextUnit(isBack: false);
        }
        // The next key would use it up. Whoever has read the tutorial chooses the target by another one.
        else if (_stateMachineActions.BoardSelection.SelectedAbility is { IsRegularAttack: false } && SelectedHero is { } hero)
        {
            _stateMachineActions.FlyoutSelectEnemy(hero);
        }
        else
        {
            _followedToEnemy = null;
            LookAtNextEnemy(isBack: false);
        }
        return true;
    }

    /// <returns>The ability's button; null if the ability is not selected.</returns>
    private static AbilitySelectionHudImage? FindSign(IUnitAbility ability) =>
        SceneObject.FindAll<KalnAbilitySelectionHud>().FirstOrDefault(static it => it.ActiveAndEnabled)?.Buttons.FirstOrDefault(it => it.Ability == ability && it.IsSelected);

    /// <summary>Uses the ability if its button asks for a second tap, or else tells what it lacks.</summary>
    private bool TryUse(IUnitAbility ability, IEntity unit)
    {
        var sign = FindSign(ability);
        if (sign is { State: KalnAbilitySelectionHud.AbilityState.Confirmable }) sign.OnTap();
        else if (sign == null) return false;
        else if (_visualBattleQuery.IsNobodyInReach(unit, ability)) _stateMachineActions.FlyoutNoTargetsInRange(ability);
        // The panel asks for a tile.
        else if (!_visualBattleQuery.WaitsForTarget(unit, ability)) return true;
        else if (ability.ActiveAbility is { IsEnemyTargeting: true }) _stateMachineActions.FlyoutSelectEnemy(unit);
        else _stateMachineActions.FlyoutSelectFriend(unit);
        return true;
    }

    /// <summary>Taps the player's next unit that can still act. The present selection is cleared first, because the unit could be mistaken for its target.</summary>
    /// <param name="wraps">Whether the first unit follows the last one.</param>
    /// <returns>Whether there was one.</returns>
    public bool ChooseNextUnit(bool isBack, bool wraps = true)
    {
        if (!TakesKeys) return false;
        var usable = _visualBattleQuery.GetUsableUnitsFor(CurrentPlayerEntityId);
        // A unit that has acted is no longer in the list of usable ones, so the next one is searched in the list of all units.
        var player = _state.Get(CurrentPlayerEntityId)!.GetPlayerComponent()!;
        List<EntityId> all = [.. player.CurrentlyOwnedUnitIds, player.MachineId];
        if (isBack) all.Reverse();
        var selected = _visualBattleQuery.SelectedUnit?.Id;
        var first = _stateMachineActions.BoardSelection.LastUnit is var (last, turn) && turn == _visualBattleQuery.AmountOfTurnsStartedByCurrentPlayer ? Math.Max(0, all.IndexOf(last)) : 0;
        if (FollowTutorial(ref _followedToHero, id => id != selected && all.Contains(id) && usable.Exists(it => it.Id == id)) is { } asked) first = all.IndexOf(asked);
        foreach (var id in all.Skip(first).Concat(all.Take(wraps ? first : 0)))
        {
            if (id == selected || usable.Find(it => it.Id == id) is not { } unit) continue;
            if (GetActor(unit.Id) is not { } view) continue;
            var place = (view as UnitView)?.MainTile?.Position ?? view.Position;
            if (_input.FindGround(place) == null) continue;
            if (_visualBattleQuery.SelectedUnit != null) _unitSelectionFsm.HandleOnBackButtonPressed();
            if (_visualBattleQuery.SelectedUnit == null) _input.TapGround(place);
            return true;
        }
        return false;
    }

    /// <summary>Marks the next tile or target of the selected unit in this direction. Another key confirms it, so that the player can read the forecast first.</summary>
    public void MarkNext(Vector2 by)
    {
        if (UnitToPlace is { } held) MarkNextPlace(held.Home, by);
        if (!TakesKeys || _visualBattleQuery.SelectedUnit is not { } unit || unit.IsMultiTileUnit() || !_visualBattleQuery.IsControlledByCurrentPlayer(unit)) return;
        if (unit.IsMachine()) MarkNextFor(unit, by);
        if (!unit.IsUnit()) return;
        var selection = _stateMachineActions.BoardSelection;
        if (FindTile(selection.MarkedTarget ?? selection.SelectedTile) is not { } from || FindTile(unit) is not { } start) return;
        foreach (var tile in FindAhead(_tileViews.Values, static it => it.Position, from.Position, start.Position, by))
        {
            if (_input.FindGround(tile.Position) == null || _state.Get(tile.Id) is not { } place) continue;
            // A large unit covers several tiles, so it could be marked again.
            if (selection.MarkedTarget is { } marked && place.GetUnit(_state) == marked) continue;
            if (TryMark(unit, place)) return;
        }
    }

    /// <summary>Marks the next target of a machine. It has no tile on the board, so the search starts in the middle of its targets.</summary>
    private void MarkNextFor(IEntity machine, Vector2 by)
    {
        if (!machine.HasActionLeft() || _visualBattleQuery.GetOrSelectedAbility(machine)?.ActiveAbility is not { IsSelfCasting: false } active) return;
        var targets = new Dictionary<TileView, IEntity>();
        foreach (var target in _visualBattleQuery.GetValidTargets(machine, UnitPosition.NullPosition(), active.Type).AllTargets)
            if (FindTile(target) is { } tile && _input.FindGround(tile.Position) != null) targets.TryAdd(tile, target);
        if (targets.Count == 0) return;
        var middle = targets.Keys.Aggregate(Vector3.Zero, static (sum, tile) => sum + tile.Position) / targets.Count;
        var next = FindTile(_stateMachineActions.BoardSelection.AskedTarget) is { } from ? FindAhead(targets.Keys, static it => it.Position, from.Position, from.Position, by).FirstOrDefault()
            : targets.Keys.MinBy(tile => Vector3.DistanceSquared(tile.Position, middle));
        if (next != null) _stateMachineActions.TryAskFirst(machine, targets[next]);
    }

    /// <summary>The possible places for the unit in the player's hand, beginning with free ones. Empty without such a unit, or while something covers the board.</summary>
    private List<Vector3> FindPlacesForHand()
    {
        IEnumerable<Vector3> places = UnitToPlace is not { } held ? []
            : held.IsMachine ? _boardView?.GetMachinePlatform(_visualBattleQuery.GetMachineOfWarPositionForHumanPlayer()) is { } platform ? [platform.GetPosition()] : []
            : _visualBattleQuery.GetSpawnPointCoordinatedForHumanPlayer().OrderBy(at => GetPlaceholderUnitAtOrNull(at.Column, at.Row) != null).Select(GetTileViewAt).OfType<TileView>().Select(it => it.Position);
        return [.. places.Where(it => _input.FindGround(it) != null)];
    }

    private void MarkNextPlace(AxialCoordinate? home, Vector2 by)
    {
        var places = FindPlacesForHand();
        var from = _markedPlace ?? (home is { } at ? GetTileViewAt(at)?.Position : null);
        // Without a direction it is his own place, or else the first free one.
        if ((from is { } own && by == default ? [own] : from is { } start ? FindAhead(places, it => it, start, start, by) : places).Cast<Vector3?>().FirstOrDefault() is not { } place) return;
        _markedPlace = place;
        _confirmationCheckmark.ShowPlace(place);
        _hud.TellHand(isPlaceMarked: true);
    }

    private void ForgetMarkedPlace()
    {
        if (_markedPlace == null) return;
        _markedPlace = null;
        _confirmationCheckmark.Hide();
        _hud.TellHand(isPlaceMarked: false);
    }

    private TileView? FindTile(IEntity? it) => it == null ? null : GetTileView((it.IsTile() ? it : it.GetMainTile(_state))?.Id ?? EntityId.NO_ENTITY);

    /// <summary>Returns the entries in this direction on the screen. Near ones come first, and those in line with the start are preferred.</summary>
    private IEnumerable<T> FindAhead<T>(IEnumerable<T> all, Func<T, Vector3> placeOf, Vector3 from, Vector3 start, Vector2 by)
    {
        const float Ahead = 0.7f, Straight = 0.01f;
        var camera = _stage.Camera.MainCamera.Transform;
        Vector3 right = Vector3.Normalize(camera.Right with { Y = 0 }), up = Vector3.Normalize((camera.Forward + camera.Up) with { Y = 0 });
        var direction = right * by.X + up * by.Y;
        var aside = by.X != 0 ? up : right;
        return all.Select(it => (It: it, Way: (placeOf(it) - from) with { Y = 0 }))
            .Select(it => (it.It, Share: Vector3.Dot(it.Way, direction) / MathF.Max(0.01f, it.Way.Length()), Far: it.Way.Length() + Straight * MathF.Abs(Vector3.Dot(placeOf(it.It) - start, aside))))
            .Where(static it => it.Share > 0.1f).OrderBy(static it => it.Share < Ahead).ThenBy(static it => it.Far).Select(static it => it.It);
    }

    /// <summary>The tile that the player has chosen for an attack.</summary>
    private IEntity? FindChosenTile() => _unitSelectionFsm.CurrentState switch
    {
        MovementSuggestionState { ChosenTile: var tile } => tile,
        MovementTargetSelectedState => _stateMachineActions.BoardSelection.SelectedTile,
        _ => null,
    };

    /// <summary>Marks the tile or its unit. Targets without any effect are left out, because a tap on them would select them. So are tiles that the enter key couldn't confirm.</summary>
    private bool TryMark(IEntity unit, IEntity tile)
    {
        if (TryAim(unit, tile, FindTileChosenFor(unit, tile))) return true;
        var ability = _visualBattleQuery.GetOrSelectedAbility(unit);
        if (ability?.ActiveAbility is { BlocksMovement: true } || !tile.IsEmptyOrSteppable(_state) || !_visualBattleQuery.IsInMovementRange(unit, tile)
            || !_stateMachineActions.CanConfirm(unit, tile, ability)) return false;
        _unitSelectionFsm.SelectMovementTarget(unit, tile);
        return true;
    }

    /// <summary>The tile that the player has chosen to attack from. Whoever shoots is not led beside his target by the tiles over which the mark has come there.</summary>
    private IEntity? FindTileChosenFor(IEntity unit, IEntity target) =>
        FindChosenTile() is { } chosen && !(unit.HasRangedWeapon() && chosen.IsAdjacentTo(target) && unit.GetMainTile(_state)?.IsAdjacentTo(target) == false) ? chosen : null;

    /// <summary>Marks an attack from the chosen tile, if that is possible, or else from the best one.</summary>
    private bool TryAim(IEntity unit, IEntity tile, IEntity? chosen)
    {
        if (FindAim(unit, tile, chosen) is not var (target, place, isFromChosen)) return false;
        _unitSelectionFsm.SuggestMovementTile(unit, target, place, isFromChosen ? chosen : null);
        return true;
    }

    /// <returns>The target on the tile and the place from which the unit would attack; null if that is impossible.</returns>
    private (IEntity Target, IEntity Place, bool IsFromChosen)? FindAim(IEntity unit, IEntity tile, IEntity? chosen)
    {
        if (unit.DidAttack() || unit.IsMultiTileUnit() || _visualBattleQuery.GetOrSelectedAbility(unit) is not { ActiveAbility: { } active } ability || active is { IsSelfCasting: true, IsEnemyTargeting: false } || (active.IsTileTargeting ? tile : tile.GetUnit(_state)) is not { } target || target == unit
            || _visualBattleQuery.IsWasted(unit, unit.GetActingPosition(_state), target, active.Type)) return null;
        if (chosen != null && _visualBattleQuery.CanAttack(unit, new UnitPosition(chosen), target, ability)) return (target, chosen, true);
        var place = _visualBattleQuery.CanAttack(unit, unit.GetUnitPosition(_state), target, ability) ? unit.GetMainTile(_state)
            : !active.TargetIncludesFreeTile && _visualBattleQuery.CanBeAttackedFromAnyMovementTile(unit, target, active.Type) ? _visualBattleQuery.GetBestTileToAttackFrom(unit, target, active.Type) : null;
        return place == null ? null : (target, place, false);
    }
}
