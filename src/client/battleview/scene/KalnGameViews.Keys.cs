using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// Keys that tap for the player
public sealed partial class KalnGameViews
{
    internal static void ListenToKeys()
    {
        RunningBattle.LeadsHeroes = static () => FindViews()?.AreHeroesLedByKeys == true;
        RunningBattle.PlacesHero = static () => FindViews()?.FindPlacesForHand().Count > 0;
        RunningBattle.ChooseNextUnit = static isBack => FindViews()?.ChooseNextUnit(isBack);
        RunningBattle.MarkNext = static by => FindViews()?.MarkNext(by);
        RunningBattle.TapAbility = static index =>
        {
            var hud = SceneObject.FindAll<KalnAbilitySelectionHud>().FirstOrDefault(static it => it.ActiveAndEnabled);
            if (hud?.Buttons.ElementAtOrDefault(index)?.Get<Button>() is { } button && GoldButton.GetFreePlace(button) is { } place) EventRouter.TapAt(place);
        };
    }

    private static KalnGameViews? FindViews() => SceneObject.FindAll<KalnMainView>().FirstOrDefault(static it => it.GameViews != null)?.GameViews;

    /// <summary>Else the keys lead through the buttons: before and after the battle, while others are offered to the player, while the computer leads, and in whatever has opened over a battle that goes on.</summary>
    private bool AreHeroesLedByKeys => !IsInspectOnly && !IsPaused && !IsAutoPlayActive && !_hud.Drafting && (_visualBattleQuery.IsBattleStarted() || _visualBattleQuery.IsBattleFinished()) && !IsBattleOver()
        && Globals.Get()?.menuSystems?.IsPopupOpen != true;

    private bool TakesKeys => AreHeroesLedByKeys && Devices.Fingers.Count == 0 && _visualBattleQuery.IsBattleStarted() && _visualBattleQuery.IsHumanPlaying();
    private (bool IsMachine, AxialCoordinate? Home)? UnitToPlace => (_unitSelectionFsm.CurrentState as UnitDeployment.UnitDeploymentState)?.InHand;

    /// <summary>Where the arrows would put the unit in the hand.</summary>
    private Vector3? _markedPlace;

    /// <summary>Taps the next of the player's units that can still act, once whoever is chosen is let go of: he might take the tap for his target.</summary>
    public void ChooseNextUnit(bool isBack)
    {
        if (!TakesKeys) return;
        var usable = _visualBattleQuery.GetUsableUnitsFor(CurrentPlayerEntityId);
        // Whoever has acted is no longer among them, and the next one comes after him.
        var player = _state.Get(CurrentPlayerEntityId)!.GetPlayerComponent()!;
        List<EntityId> all = [.. player.CurrentlyOwnedUnitIds, player.MachineId];
        if (isBack) all.Reverse();
        var selected = _visualBattleQuery.SelectedUnit?.Id;
        var first = _stateMachineActions.BoardSelection.LastUnit is var (last, turn) && turn == _visualBattleQuery.AmountOfTurnsStartedByCurrentPlayer ? Math.Max(0, all.IndexOf(last)) : 0;
        foreach (var id in all.Skip(first).Concat(all.Take(first)))
        {
            if (id == selected || usable.Find(it => it.Id == id) is not { } unit) continue;
            if (GetActor(unit.Id) is not { } view) continue;
            var place = (view as UnitView)?.MainTile?.Position ?? view.Position;
            if (_input.FindGround(place) == null) continue;
            if (_visualBattleQuery.SelectedUnit != null) _unitSelectionFsm.HandleOnBackButtonPressed();
            if (_visualBattleQuery.SelectedUnit == null) _input.TapGround(place);
            return;
        }
    }

    /// <summary>Marks where the chosen unit could go or whom it could strike, the next from what is marked already. Whoever has read what it brings confirms it by another key.</summary>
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
            // A large one has other tiles ahead, which would mark him again.
            if (selection.MarkedTarget is { } marked && place.GetUnit(_state) == marked) continue;
            if (TryMark(unit, place)) return;
        }
    }

    /// <summary>A machine stands beside the board: it begins with whoever is in the midst of its targets.</summary>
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

    /// <summary>The free ones first. None without anybody in the hand, or while something lies over the board.</summary>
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
        if ((from is { } start ? FindAhead(places, it => it, start, start, by) : places).Cast<Vector3?>().FirstOrDefault() is not { } place) return;
        _markedPlace = place;
        _confirmationCheckmark.ShowPlace(place);
    }

    private void ForgetMarkedPlace()
    {
        if (_markedPlace != null) _confirmationCheckmark.Hide();
        _markedPlace = null;
    }

    private TileView? FindTile(IEntity? it) => it == null ? null : GetTileView((it.IsTile() ? it : it.GetMainTile(_state))?.Id ?? EntityId.NO_ENTITY);

    /// <summary>Those that lie in that direction on the screen, the nearest first, and best in one line with the start.</summary>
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

    /// <summary>Where the player wants to strike from.</summary>
    private IEntity? FindChosenTile() => _unitSelectionFsm.CurrentState switch
    {
        MovementSuggestionState { ChosenTile: var tile } => tile,
        MovementTargetSelectedState => _stateMachineActions.BoardSelection.SelectedTile,
        _ => null,
    };

    /// <summary>Whom nothing would come of is left out: a tap there means to choose him. So is a tile on which enter would find nothing to confirm.</summary>
    private bool TryMark(IEntity unit, IEntity tile)
    {
        var ability = _visualBattleQuery.GetOrSelectedAbility(unit);
        if (!unit.DidAttack() && ability?.ActiveAbility is { IsSelfCasting: false } active && (active.IsTileTargeting ? tile : tile.GetUnit(_state)) is { } target && target != unit
            && !_visualBattleQuery.IsWasted(unit, unit.GetActingPosition(_state), target, active.Type))
        {
            var chosen = FindChosenTile();
            if (chosen != null && !_visualBattleQuery.CanAttack(unit, new UnitPosition(chosen), target, ability)) chosen = null;
            var place = chosen ?? (_visualBattleQuery.CanAttack(unit, unit.GetUnitPosition(_state), target, ability) ? unit.GetMainTile(_state)
                : !active.TargetIncludesFreeTile && _visualBattleQuery.CanBeAttackedFromAnyMovementTile(unit, target, active.Type) ? _visualBattleQuery.GetBestTileToAttackFrom(unit, target, active.Type) : null);
            if (place != null)
            {
                _unitSelectionFsm.SuggestMovementTile(unit, target, place, chosen);
                return true;
            }
        }
        if (ability?.ActiveAbility is { BlocksMovement: true } || !tile.IsEmptyOrSteppable(_state) || !_visualBattleQuery.IsInMovementRange(unit, tile)
            || !_stateMachineActions.CanConfirm(unit, tile, ability)) return false;
        _unitSelectionFsm.SelectMovementTarget(unit, tile);
        return true;
    }
}
