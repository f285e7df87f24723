/*
 * Lets the player arrange heroes and a machine on the board before the battle, and shows the
 * choices of a draft. In UnitDeploymentState, taps on the board and callbacks from the HUD both
 * work on one hand, which holds at most one unit. A unit taken from the board leaves it at once
 * but keeps its former place, so that PutBack can return it. OnUnitInHand records what is held,
 * and ClearHand returns the unit before it empties the hand. UnitDraftingState needs Enter before
 * UpdateDraftingOptions, since both share one info object.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>The states in which the player chooses units and places them, before the battle or during it.</summary>
public static class UnitDeployment
{
    public abstract class BaseState(SelectionServices services) : BaseSelectionState(services)
    {
        /// <summary>
        /// Only ends a camera drag. The result is not needed, because deployment taps are handled
        /// when the finger goes down.
        /// </summary>
        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit) => TryStopCameraMovement();
        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
        public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
    }

    public sealed class UnitDeploymentState(SelectionServices services) : BaseState(services), IDeploymentHudCallbacks
    {
        /// <summary>
        /// Null while the hand is empty. _isMachineInHand, _home and _isFromPlatform describe this
        /// unit and are set along with it in OnUnitInHand.
        /// </summary>
        private string? _unitInHand;
        private bool _isMachineInHand;
        /// <summary>
        /// The enemy whose details are shown, or null. It is independent of the hand and changes
        /// only in Inspect.
        /// </summary>
        private IEntity? _inspected;

        /// <summary>The former place of the hero in the player's hand, to which he returns unless he gets another one.</summary>
        private AxialCoordinate? _home;

        /// <summary>Whether the machine in the player's hand stood on the platform, to which it returns like a hero to his place.</summary>
        private bool _isFromPlatform;

        /// <summary>The kind of the unit in the player's hand, the place that is reserved for a hero from the board, and whether the unit comes from the cards.</summary>
        internal (bool IsMachine, AxialCoordinate? Home, bool IsNew)? InHand => _unitInHand == null ? null : (_isMachineInHand, _home, _home == null && !_isFromPlatform);

        public override void Enter()
        {
            _actions.UnitDeployment_ShowHud(this);
            _actions.ShowSinglePlayerSpawnPoints();
            _actions.DeployBattleLineup();
        }

        public override void Leave()
        {
            base.Leave();
            // Only the display is cleared here. StartBattle has already returned a held unit to
            // its place before it asks for the next state.
            _actions.UnitDeployment_HideInHand();
            _actions.HideAllSpawnPoints();
        }

        /// <summary>Takes the unit in the player's hand off the board.</summary>
        public void OnUnitInHand(string? unitId, bool isMachineOfWar)
        {
            // The previous unit has to return before the next lines overwrite its _home and
            // _isFromPlatform. With null nothing is returned, so ClearHand calls PutBack itself
            // beforehand.
            if (unitId != null && unitId != _unitInHand) PutBack();
            _home = unitId == null || isMachineOfWar ? null : FindPlaceOf(unitId);
            _isFromPlatform = unitId != null && isMachineOfWar && _visualBattleQuery.GetPlaceholderMachineOfWarUnitOrNull() == unitId;
            if (unitId == null)
            {
                _actions.UnitDeployment_HideUnitInfoBarHud();
            }
            else
            {
                _actions.UnitDeployment_ShowUnitInfoBarHud(unitId);
                // Must follow the search for the unit's place above, which can only find a unit
                // that still stands on the board.
                _actions.UnitDeployment_TryRemoveUnitFromBoard(unitId);
            }
            (_unitInHand, _isMachineInHand) = (unitId, isMachineOfWar);
            ShowInHand();
        }

        public void OnHandCancelled() => ClearHand();

        /// <summary>Shows the unit in the player's hand: above its place if it stood on the board, otherwise among the cards.</summary>
        private void ShowInHand()
        {
            // Hiding first removes the display of the previous unit. A machine has no _home, so it
            // is not shown above the board even if it came from the platform.
            _actions.UnitDeployment_HideInHand();
            if (_unitInHand != null && _home is { } home) _actions.UnitDeployment_ShowInHand(_unitInHand, home);
        }

        public void RemoveAllDeployedUnits() => _actions.UnitDeployment_RemoveAllUnitsFromBoard();

        public void Deploy(List<string> heroes, string? machineOfWar)
        {
            // Returns a unit taken from the board before places for the new heroes are requested.
            ClearHand();
            foreach (var (hero, at) in _visualBattleQuery.GetPlacesFor([.. heroes])) Place(hero, at);
            if (machineOfWar != null) PlaceMachine(machineOfWar);
        }

        public void RemoveUnit(string unitId) => _actions.UnitDeployment_TryRemoveUnitFromBoard(unitId);

        public bool StartBattle(List<string> unitIds)
        {
            // A hero lifted from the board may be missing from the list although ClearHand is
            // about to put him back. With two ids listed and a third hero lifted, three are
            // counted. Heroes from the cards and machines have no _home and are not added. This
            // has to happen before the hand is emptied, and it changes the caller's list.
            if (_unitInHand is { } hero && _home != null && !unitIds.Contains(hero)) unitIds.Add(hero);
            ClearHand();
            // This reason stands if too few units are present, because the second check is then
            // skipped. Otherwise that check overwrites it.
            GameModeReasonNotToStartMatch reason = new() { notEnoughUnits = true };
            if (_visualBattleQuery.IsMinUnitAmountToBringToStartBattleReached(unitIds.Count) && !_visualBattleQuery.HasGameModeReasonNotToStartMatch(unitIds, out reason))
            {
                _stateChanger.StartMatch(skipUnitDeployment: true);
                return true;
            }
            _actions.HandleReasonNotToStartMatch(reason);
            return false;
        }

        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
        {
            var tile = FindTile(entityHit);
            MachinePlatformComponent? platform = null;
            // platform is only looked up if the entity is neither tile, unit nor machine. A tap on
            // a machine itself therefore leaves it null and ends in ClearHand below, after
            // Inspect.
            if (tile == null && !entityHit.IsMachine() && (entityHit == null || !entityHit.TryGetComponent(out platform)))
            {
                ClearHand();
                return;
            }
            Inspect(entityHit);
            if (tile != null && IsOwnPlace(tile)) TapSpawnPoint(_visualBattleQuery.GetPosition(tile));
            else if (platform == null) ClearHand();
            else TapPlatform(platform.Position);
        }

        /// <summary>
        /// A tap on a unit counts as a tap on its main tile, so a placed hero can be picked up by
        /// touching him.
        /// </summary>
        private IEntity? FindTile(IEntity? entity) => entity.IsTile() ? entity : entity.IsUnit() ? entity.GetMainTile(_state) : null;
        private bool IsOwnPlace(IEntity tile) => _visualBattleQuery.IsSpawnPoint(_visualBattleQuery.GetSinglePlayerIndex(), tile);
        private bool IsOwnPlatform(MachineOfWarPosition position) => position == _visualBattleQuery.GetMachineOfWarPositionForPlayer(_visualBattleQuery.GetSinglePlayerIdForDeployment());
        private void Place(string hero, AxialCoordinate at) =>
            _actions.UnitDeployment_PlaceUnitOnBoard(hero, at.Column, at.Row, isManual: true, _visualBattleQuery.GetSinglePlayerIdForDeployment());

        /// <summary>
        /// Returns null for a hero who is not on a spawn point, which marks him as coming from the
        /// cards.
        /// </summary>
        private AxialCoordinate? FindPlaceOf(string unitId)
        {
            foreach (var at in _visualBattleQuery.GetSpawnPointCoordinatedForHumanPlayer())
                if (_visualBattleQuery.GetPlaceholderUnitOrNull(at.Column, at.Row) == unitId) return at;
            return null;
        }

        /// <summary>Empties the hand. A unit that was only looked at returns to its place.</summary>
        private void ClearHand()
        {
            // PutBack comes first, because OnUnitInHand(null) forgets where the unit came from.
            PutBack();
            _actions.UnitDeployment_ClearHand();
        }

        private void PutBack()
        {
            // Leaves the fields unchanged. A unit from the cards has neither a place nor the
            // platform to return to, so nothing happens.
            if (_unitInHand is not { } held) return;
            if (_home is { } home) Place(held, home);
            else if (_isFromPlatform) PlaceMachine(held);
        }

        private void PlaceMachine(string machine)
        {
            var player = _visualBattleQuery.GetSinglePlayerIdForDeployment();
            _actions.UnitDeployment_PlaceMachineOfWarUnitOnBoard(machine, isManual: true, player, _visualBattleQuery.GetMachineOfWarPositionForPlayer(player));
        }

        /// <summary>Describes an enemy until it is tapped again.</summary>
        private void Inspect(IEntity? entityHit)
        {
            var shown = _inspected;
            if (shown != null)
            {
                _actions.ShowDeselected(shown);
                _actions.HideZoneOfTerror();
                _actions.UnitDeployment_HideUnitInfoBarHud();
            }
            // Tapping the enemy already shown gives null and closes the description, while tapping
            // another one switches to it. Own units are not described.
            _inspected = entityHit.IsActor() && !entityHit.IsControlledByCurrentPlayer(_state) && entityHit != shown ? entityHit : null;
            if (_inspected == null) return;
            // The hand is emptied first, because that also changes the panel.
            ClearHand();
            _actions.ShowUnitInfoBar(_inspected);
            _actions.ShowUnitAsInspected(_inspected);
            _actions.ShowZoneOfTerror(_inspected);
        }

        private void TapSpawnPoint(AxialCoordinate at)
        {
            // A held machine cannot go on a spawn point, so the tap is treated as if no hero were
            // held: it picks up the hero there or reports an empty place.
            if (_unitInHand != null && !_isMachineInHand) PutOn(at);
            else if (_visualBattleQuery.GetPlaceholderUnitOrNull(at.Column, at.Row) is { } placed) _actions.UnitDeployment_PutUnitIntoHand(placed);
            else _actions.UnitDeployment_EmptySpawnPointTapped();
        }

        /// <summary>Places the unit. The one that stood there gets the unit's former place, or returns to the cards.</summary>
        private void PutOn(AxialCoordinate at)
        {
            if (_unitInHand is not { } held) return;
            var (placed, home) = (_visualBattleQuery.GetPlaceholderUnitOrNull(at.Column, at.Row), _home);
            // Forgotten before the hand changes, so that PutBack cannot return the held hero to
            // his old place. The local copy is still needed for the swap: if A comes from (0,1)
            // and is put on B at (0,2), B goes to (0,1). If A comes from the cards, B returns to
            // the cards.
            _home = null;
            if (placed != null) _actions.UnitDeployment_PutUnitIntoHand(placed);
            Place(held, at);
            if (placed == null) return;
            // Calls the action directly, because ClearHand would run PutBack first and could set
            // this hero on the place just given away.
            if (home is { } free) Place(placed, free);
            else _actions.UnitDeployment_ClearHand();
        }

        private void TapPlatform(MachineOfWarPosition position)
        {
            if (!IsOwnPlatform(position)) return;
            var placed = _visualBattleQuery.GetPlaceholderMachineOfWarUnitOrNull();
            // Remembered before the placed machine goes into the hand and replaces it. A held hero
            // gives null, so the tap then picks up the machine or reports an empty platform.
            var held = _isMachineInHand ? _unitInHand : null;
            if (placed != null) _actions.UnitDeployment_PutUnitIntoHand(placed);
            if (held != null)
            {
                // The platform now belongs to the held machine, so PutBack must not return another
                // one to it.
                _isFromPlatform = false;
                PlaceMachine(held);
                // The unit that stood there returns to the cards.
                if (placed != null) _actions.UnitDeployment_ClearHand();
            }
            else if (placed == null) _actions.UnitDeployment_EmptyMachineOfWarPlatformTapped();
        }
    }

    public sealed class UnitDraftingState(SelectionServices services) : BaseState(services)
    {
        /// <summary>
        /// Null until Enter has run. UpdateDraftingOptions passes this same object on to be updated
        /// and then shows it.
        /// </summary>
        private UnitDraftingInfo _currentUnitDraftingInfo = null!;

        public void Enter(
            EntityId playerId, DraftMode draftMode, TeamWithPlayerIndex player, PlayerType playerType, List<int> unitDraftingIndices,
            EntityId selectedSpawnPointId, EntityId originalSpawnPointId)
        {
            var info = _currentUnitDraftingInfo = _visualBattleQuery.GetCurrentUnitDraftingInfo(
                playerId, draftMode, unitDraftingIndices, selectedSpawnPointId, originalSpawnPointId);
            // Hiding comes before showing, so the selected spawn point stays visible even if it is
            // also the original one.
            _actions.HideSpawnPoints([info.OriginalSpawnPoint]);
            // A null colour is passed only if the game mode asks for the default one. Without a
            // game mode source the player's colour is used.
            TeamWithPlayerIndex? color = _gameModeSource?.Options.ShowDefaultDraftSpawnpointColor == true ? null : player;
            _actions.ShowSpawnPoints(color, SpawnpointVisibility.Highlighted, [info.SelectedSpawnPoint]);
            // Spawn points change for every player type, but only a human gets the HUD to pick or
            // reroll.
            if (playerType == PlayerType.Human) _actions.UnitDrafting_ShowHud(info, _actions.PickUnit, _actions.RerollPickOption);
        }

        public void UpdateDraftingOptions(EntityId playerId, PlayerType playerType, List<int> unitDraftingIndices)
        {
            _visualBattleQuery.RerollUpdateDraftingInfo(_currentUnitDraftingInfo, playerId, unitDraftingIndices);
            if (playerType == PlayerType.Human) _actions.UnitDrafting_UpdateHud(_currentUnitDraftingInfo);
        }
    }
}
