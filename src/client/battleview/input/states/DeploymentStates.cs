/*
 * Lets the player put heroes and machines of war on the board before a battle, and shows the
 * choices when units are drafted. Deployment works with a hand: a touch on a spawn point or
 * platform picks up, places or swaps, and OnUnitInHand keeps _unitInHand, _isMachineInHand and
 * _home in step with what is held. _home lets a hero return when the hand is cleared, when another
 * unit replaces him or when the battle starts. Drafting has no hand; its Enter must run before
 * UpdateDraftingOptions, which reuses the draft info kept there.
 */
#nullable disable
using KalnBattle;

namespace KalnClient;

/// <summary>Before the battle, and in the middle of some, the player chooses units and where they stand.</summary>
public static class UnitDeployment
{
    /// <summary>
    /// Dragging and scrolling move the camera, and lifting the finger stops it. UnitDeploymentState
    /// overrides both finger methods, because there a drag can also carry a hero.
    /// </summary>
    public abstract class BaseState(SelectionServices services) : BaseSelectionState(services)
    {
        public override void OnFingerUpThisFrame(Vector3 position, IEntity entityHit, IEntity tileHit) => TryStopCameraMovement();
        public override void OnFingerHeldDown(Vector3 position, IEntity entityHit) => TryMoveCamera(position);
        public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
        public override void HandleOnBackButtonPressed() => _actions.ShowPauseMenuIfButtonVisible();
    }

    public sealed class UnitDeploymentState(SelectionServices services) : BaseState(services), IDeploymentHudCallbacks
    {
        /// <summary>
        /// Null for an empty hand. Only OnUnitInHand writes it, together with _isMachineInHand.
        /// </summary>
        private string _unitInHand;
        private bool _isMachineInHand;
        /// <summary>
        /// Null when no enemy is inspected. InspectEnemy compares the next touch with it.
        /// </summary>
        private IEntity _enemySelected;

        /// <summary>Where the hero in the hand stood. He goes back there unless he gets another place.</summary>
        private AxialCoordinate? _home;

        /// <summary>The finger that is still down has taken the hero into the hand.</summary>
        private bool _isPulling;

        public override void Enter()
        {
            _actions.UnitDeployment_ShowHud(this);
            _actions.ShowSinglePlayerSpawnPoints();
            _actions.DeployBattleLineup();
        }

        public override void Leave() => _actions.HideAllSpawnPoints();

        /// <summary>A unit in the hand does not stand on the board.</summary>
        public void OnUnitInHand(string unitId, bool isMachineOfWar)
        {
            // A hero who is replaced in the hand goes back to his old place, and this has to
            // happen before _home is overwritten. For an emptied hand nothing is returned here;
            // ClearHand does that itself beforehand.
            if (unitId != null && _unitInHand is { } before && before != unitId && _home is { } left) Place(before, left);
            // The place must be looked up while the unit still stands on the board, since it is
            // removed below. A machine, or a unit that was not deployed yet, gets null and so has
            // no place to return to.
            _home = unitId == null || isMachineOfWar ? null : FindPlaceOf(unitId);
            if (unitId == null)
            {
                _actions.UnitDeployment_HideUnitInfoBarHud();
            }
            else
            {
                _actions.UnitDeployment_ShowUnitInfoBarHud(unitId);
                _actions.UnitDeployment_TryRemoveUnitFromBoard(unitId);
            }
            (_unitInHand, _isMachineInHand) = (unitId, isMachineOfWar);
        }

        public void RemoveAllDeployedUnits() => _actions.UnitDeployment_RemoveAllUnitsFromBoard();
        public void RemoveUnit(string unitId) => _actions.UnitDeployment_TryRemoveUnitFromBoard(unitId);

        public bool StartBattle(List<string> unitIds)
        {
            // ClearHand puts a hero with a home back on the board, so he counts for the battle and
            // is added to the caller's list before the checks. A unit in the hand without a home
            // is left out.
            if (_unitInHand is { } hero && _home != null && !unitIds.Contains(hero)) unitIds.Add(hero);
            ClearHand();
            // This preset survives only when there are too few units: && then skips the second
            // check, whose out argument would replace it.
            GameModeReasonNotToStartMatch reason = new() { notEnoughUnits = true };
            if (_visualBattleQuery.IsMinUnitAmountToBringToStartBattleReached(unitIds.Count) && !_visualBattleQuery.HasGameModeReasonNotToStartMatch(unitIds, out reason))
            {
                _stateChanger.StartMatch(skipUnitDeployment: true);
                return true;
            }
            _actions.HandleReasonNotToStartMatch(reason);
            return false;
        }

        /// <summary>The board stays put while a hero is pulled over it.</summary>
        public override void OnFingerHeldDown(Vector3 position, IEntity entityHit)
        {
            if (!_isPulling) base.OnFingerHeldDown(position, entityHit);
        }

        /// <summary>A hero can be pulled to another place. Whoever stands there changes places with him.</summary>
        public override void OnFingerUpThisFrame(Vector3 position, IEntity entityHit, IEntity tileHit)
        {
            base.OnFingerUpThisFrame(position, entityHit, tileHit);
            // Without him the finger may be on somebody behind.
            var isPulled = _isPulling && _unitInHand != null && TouchInformation.ShouldMoveCamera(position);
            // Reset only after isPulled has read it, so the pull ends with this touch wherever the
            // finger is lifted.
            _isPulling = false;
            var tile = entityHit.IsTile() ? entityHit : entityHit.IsUnit() ? entityHit.GetMainTile(_state) : tileHit;
            // A drop on another own spawn point counts as a tap there with the hero held, so
            // TapSpawnPoint places or swaps him. Dropped on his own place or outside, he stays in
            // the hand and keeps his home.
            if (isPulled && tile != null && IsOwnPlace(tile) && _visualBattleQuery.GetPosition(tile) is var end && end != _home) TapSpawnPoint(end);
        }

        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity entityHit)
        {
            var tile = entityHit.IsTile() ? entityHit : entityHit.IsUnit() ? entityHit.GetMainTile(_state) : null;
            MachinePlatformComponent platform = null;
            // A platform is looked up only when no tile was found, so tiles and units take
            // precedence. A machine skips the lookup too, leaves platform null and ends in the
            // last ClearHand below.
            if (tile == null && !entityHit.IsMachine() && (entityHit == null || !entityHit.TryGetComponent(out platform)))
            {
                ClearHand();
                return;
            }
            InspectEnemy(entityHit);
            if (tile != null && IsOwnPlace(tile)) TapSpawnPoint(_visualBattleQuery.GetPosition(tile));
            else if (platform != null) TapPlatform(platform.Position);
            else ClearHand();
        }

        private bool IsOwnPlace(IEntity tile) => _visualBattleQuery.IsSpawnPoint(_visualBattleQuery.GetSinglePlayerIndex(), tile);
        private void Place(string hero, AxialCoordinate at) =>
            _actions.UnitDeployment_PlaceUnitOnBoard(hero, at.Column, at.Row, isManual: true, _visualBattleQuery.GetSinglePlayerIdForDeployment());

        private AxialCoordinate? FindPlaceOf(string unitId)
        {
            foreach (var at in _visualBattleQuery.GetSpawnPointCoordinatedForHumanPlayer())
                if (_visualBattleQuery.GetPlaceholderUnitOrNull(at.Column, at.Row) == unitId) return at;
            return null;
        }

        /// <summary>Whoever was only looked at stands where he stood.</summary>
        private void ClearHand()
        {
            // He is put back first, because OnUnitInHand forgets _home once the hand is reported
            // empty.
            if (_unitInHand is { } hero && _home is { } home) Place(hero, home);
            _actions.UnitDeployment_ClearHand();
        }

        private void InspectEnemy(IEntity entityHit)
        {
            var shown = _enemySelected;
            if (shown != null)
            {
                _actions.ShowDeselected(shown);
                _actions.HideZoneOfTerror();
                _actions.UnitDeployment_HideUnitInfoBarHud();
            }
            // A second touch on the same enemy gives null, so the marks removed above stay away.
            // Own units and whatever is no actor give null too.
            _enemySelected = entityHit.IsActor() && !entityHit.IsControlledByCurrentPlayer(_state) && entityHit != shown ? entityHit : null;
            if (_enemySelected == null) return;
            _actions.ShowUnitInfoBar(_enemySelected);
            _actions.ShowUnitAsInspected(_enemySelected);
            _actions.ShowZoneOfTerror(_enemySelected);
        }

        /// <summary>
        /// Example: A, taken from place 1, is held and B stands on place 2. A tap on 2 takes B into
        /// the hand, puts A on 2 and B on 1. Had A come without a place, B would leave the board.
        /// </summary>
        private void TapSpawnPoint(AxialCoordinate at)
        {
            var placed = _visualBattleQuery.GetPlaceholderUnitOrNull(at.Column, at.Row);
            // Copied because PutUnitIntoHand can change both fields through OnUnitInHand. A
            // machine in the hand counts as an empty hand here.
            var (held, home) = (_isMachineInHand ? null : _unitInHand, _home);
            (_isPulling, _home) = (held == null && placed != null, null);
            // _home is already null, so OnUnitInHand does not return the held hero to the place
            // that the swap needs free.
            if (placed != null) _actions.UnitDeployment_PutUnitIntoHand(placed);
            if (held == null)
            {
                if (placed == null) _actions.UnitDeployment_EmptySpawnPointTapped();
                return;
            }
            Place(held, at);
            // Without a free place the hand is emptied through _actions directly. ClearHand()
            // would first put the hero back on his _home, which is the place that the held one has
            // just taken.
            if (placed == null) return;
            // Whoever had to make room gets the place that has become free, or goes back to the others.
            if (home is { } free) Place(placed, free);
            else _actions.UnitDeployment_ClearHand();
        }

        private void TapPlatform(MachineOfWarPosition position)
        {
            var player = _visualBattleQuery.GetSinglePlayerIdForDeployment();
            if (position != _visualBattleQuery.GetMachineOfWarPositionForPlayer(player)) return;
            var placed = _visualBattleQuery.GetPlaceholderMachineOfWarUnitOrNull();
            // Read before PutUnitIntoHand, which can replace _unitInHand with the machine from the
            // platform. A held hero counts as an empty hand here.
            var held = _isMachineInHand ? _unitInHand : null;
            if (placed != null) _actions.UnitDeployment_PutUnitIntoHand(placed);
            if (held != null) _actions.UnitDeployment_PlaceMachineOfWarUnitOnBoard(held, isManual: true, player, position);
            else if (placed == null) _actions.UnitDeployment_EmptyMachineOfWarPlatformTapped();
        }
    }

    public sealed class UnitDraftingState(SelectionServices services) : BaseState(services)
    {
        private UnitDraftingInfo _currentUnitDraftingInfo;

        public void Enter(
            EntityId playerId, DraftMode draftMode, TeamWithPlayerIndex player, PlayerType playerType, List<int> unitDraftingIndices,
            EntityId selectedSpawnPointId, EntityId originalSpawnPointId)
        {
            // Kept because UpdateDraftingOptions updates this object and hands it to the HUD
            // again.
            var info = _currentUnitDraftingInfo = _visualBattleQuery.GetCurrentUnitDraftingInfo(
                playerId, draftMode, unitDraftingIndices, selectedSpawnPointId, originalSpawnPointId);
            _actions.HideSpawnPoints([info.OriginalSpawnPoint]);
            // Without a game mode source the comparison with true fails, so the player's color is
            // used.
            TeamWithPlayerIndex? color = _gameModeSource?.Options.ShowDefaultDraftSpawnpointColor == true ? null : player;
            _actions.ShowSpawnPoints(color, SpawnpointVisibility.Highlighted, [info.SelectedSpawnPoint]);
            if (playerType == PlayerType.Human) _actions.UnitDrafting_ShowHud(info, _actions.PickUnit, _actions.RerollPickOption);
        }

        public void UpdateDraftingOptions(EntityId playerId, PlayerType playerType, List<int> unitDraftingIndices)
        {
            _visualBattleQuery.RerollUpdateDraftingInfo(_currentUnitDraftingInfo, playerId, unitDraftingIndices);
            if (playerType == PlayerType.Human) _actions.UnitDrafting_UpdateHud(_currentUnitDraftingInfo);
        }
    }
}
