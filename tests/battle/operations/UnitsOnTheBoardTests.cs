/*
 * Checks how units and machines get onto a row of tiles, walk, are pushed or swapped, die, come
 * back and change their stats. Operations are called through the bench's processor or made on the
 * spot, and their results are read from the entities as well as from what the bench records:
 * steps, triggers, errors, draws and replaced calls. Configure adjusts an entity while it is being
 * created, and OnTrigger lets a test step in when an event is raised. Many tests go on with the
 * same unit, so positions, counters and recorded errors carry over from one block to the next.
 */
using KalnCore;
using UnitToSpawn = KalnBattle.UnitSpawningOverTimeConfiguration.UnitToSpawn;

namespace KalnBattle.Tests;

public class UnitsOnTheBoardTests
{
    private readonly Bench _bench = new();

    /// <summary>
    /// UnitAdded is null when the unit was refused. The exclamation mark merely quiets the
    /// compiler, so tests of a refusal have to check for null. Several columns make a unit with as
    /// many feet.
    /// </summary>
    private IEntity Add(SpawnSource source, AddUnitOptions options = default, params int[] columns) =>
        _bench.Processor.AddUnit("hero:3", columns.Select(column => _bench.Tiles[column].Id).ToList(), _bench.Human.Id, source, options).UnitAdded!;

    [Fact]
    public void ANewUnitTakesItsTilesAndIsAnnounced()
    {
        var unit = Add(SpawnSource.Drafting, new() { Group = 4 }, 2, 3);
        Assert.Equal([2, 3], _bench.ColumnsOf(unit));
        Assert.Same(unit, _bench.Tiles[3].GetUnit(_bench.State));
        Assert.True(unit.HasTrait(UnitTrait.Hero));
        Assert.Equal([unit.Id], _bench.Human.GetComponent<PlayerComponent>().UnitIds);
        Assert.True(unit.IsAlive(_bench.State));
        // Feet are numbered from 1 in the order in which the tiles were given, and the spawn
        // source is printed as its number.
        Assert.Equal(
            $"AddUnit {(int)unit.Id} Unit_Owner_Id={(int)_bench.Human.Id} Unit_IsSummoned=0 Unit_SpawnSource=4 UnitStats_IsBoss=0 Unit_Parent_Id=0 " +
            $"Unit_Foot_Tile_Id_1={(int)_bench.Tiles[2].Id} Unit_Foot_Tile_Id_2={(int)_bench.Tiles[3].Id}",
            Assert.Single(_bench.StepsOf(StepType.AddUnit)));
        Assert.Equal([EventTriggerType.UnitAdded], _bench.Triggers);
        // A drafted hero leaves the debt at 0 and counts as having started a turn already, unlike
        // the one called by an ability below.
        Assert.Equal((0, 4, 1), (_bench.Human.GetComponent<DraftingComponent>().DraftingUnitDebt, unit.GetComponent<UnitComponent>().Group, unit.GetComponent<UnitComponent>().StartedTurns));

        // A hero that nobody drafted stands for one who could be.
        _bench.Configure = next =>
        {
            // Both abilities start at level 1, so the values 6 and 130 found later can come from
            // the overrides alone.
            next.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.NormalAttack, new(1));
            next.GetComponent<TriggeredAbilityComponent>().Abilities.Add(new(TriggeredAbilityType.Dragon, new(1)));
        };
        var called = Add(SpawnSource.Ability, new() { OverrideAbilitiesLevel = 6, OverrideAbilitiesVariableMultiplierPercentage = 130, OverrideLevel = 9 }, 4);
        // The debt rises to 1 because this hero came without a draft. It has started no turn yet,
        // and its level is taken from the options.
        Assert.Equal((1, 0, 9), (_bench.Human.GetComponent<DraftingComponent>().DraftingUnitDebt, called.GetComponent<UnitComponent>().StartedTurns, called.GetComponent<UnitComponent>().Level));
        Assert.Equal(new AbilityState(6, 130), called.GetComponent<ActiveAbilityComponent>().GetNormalAttack()!.AbilityState);
        Assert.Equal(new AbilityState(6, 130), called.GetComponent<TriggeredAbilityComponent>().GetAbilityState(TriggeredAbilityType.Dragon));
        var stranger = Add(SpawnSource.Ability, new() { OverrideType = UnitOverrideType.NPC }, 5);
        // The override replaces the whole list of traits. The unit is no Hero any more, which is
        // why the debt stays at 1 below.
        Assert.Equal([UnitTrait.NPC], stranger.GetComponent<UnitComponent>().Traits);
        Assert.Equal(1, _bench.Human.GetComponent<DraftingComponent>().DraftingUnitDebt);
    }

    /// <summary>
    /// An ability may place its unit on a steppable one without asking, and damages whoever stands
    /// there. A deployment needs the option, and then no damage is dealt. Without the option it is
    /// refused with an error.
    /// </summary>
    [Theory]
    [InlineData(SpawnSource.Ability, false, true, 1)]
    [InlineData(SpawnSource.Deployment, false, false, 0)]
    [InlineData(SpawnSource.Deployment, true, true, 0)]
    public void OnlySomeUnitsComeOntoSteppableOnes(SpawnSource source, bool allow, bool comes, int hits)
    {
        var steppable = _bench.Steppable(1);
        var damaged = 0;
        // Counts the hits and deals none, so the steppable unit does not die of the damage. The
        // new unit has to end up on the tile all the same.
        _bench.Operations["ApplyDamage"] = _ =>
        {
            damaged++;
            return default(OperationResult);
        };
        var unit = Add(source, new() { AllowSteppables = allow }, 1);
        Assert.Equal((comes, hits), (unit != null, damaged));
        Assert.Same(comes ? unit : steppable, _bench.Tiles[1].GetUnit(_bench.State));
        Assert.Equal(comes ? [] : ["Trying to add unit to occupied tile"], _bench.Errors);
    }

    [Fact]
    public void ATileThatSomebodyDraftsOntoIsTaken()
    {
        _bench.Human.GetComponent<DraftingComponent>().PendingDraftingTileId = _bench.Tiles[0].Id;
        // The refused attempt has to come first: once the drafted unit stands there, the tile
        // would be occupied anyway and the reservation would prove nothing.
        Assert.Null(Add(SpawnSource.Ability, default, 0));
        Assert.NotNull(Add(SpawnSource.Drafting, default, 0));
    }

    [Fact]
    public void AChildTakesAfterItsParent()
    {
        _bench.Configure = unit =>
        {
            unit.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.NormalAttack, new(5, 120));
            // Parent and child have different triggered abilities, Dragon and FinalJustice. The
            // state 4 and 110 must pass over nevertheless, so it is not looked up by the child's
            // own type.
            unit.GetComponent<TriggeredAbilityComponent>().Abilities.Add(new(TriggeredAbilityType.Dragon, new(4, 110)));
            unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Clone);
        };
        var parent = _bench.Unit(_bench.Human, 0);
        // Set again between the two units: the first version shaped the parent, this one shapes
        // the child.
        _bench.Configure = unit =>
        {
            unit.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.NormalAttack, new(1));
            unit.GetComponent<TriggeredAbilityComponent>().Abilities.Add(new(TriggeredAbilityType.FinalJustice, new(1)));
            unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Summon);
            // A child without health would be dead on arrival. It is raised to 1, and an error is
            // recorded.
            unit.GetComponent<HealthComponent>().Initialize(0);
        };
        var child = Add(SpawnSource.Ability, new() { Parent = parent.Id }, 1);
        Assert.Equal(new AbilityState(5, 120), child.GetComponent<ActiveAbilityComponent>().GetNormalAttack()!.AbilityState);
        Assert.Equal(new AbilityState(4, 110), child.GetComponent<TriggeredAbilityComponent>().GetAbilityState(TriggeredAbilityType.FinalJustice));
        Assert.Equal([child.Id], parent.GetComponent<ParentComponent>().ChildrenIds);
        // The list is the parent's alone; the Hero trait that this unit id brings in the first
        // test is missing as well.
        Assert.Equal([UnitTrait.Clone], child.GetComponent<UnitComponent>().Traits); // clones do not inherit that they were summoned
        Assert.Equal(1, child.GetStat(StatType.Health, StatPart.Current));
        Assert.Equal("Added a unit with 0 health. Overriding with 1.", Assert.Single(_bench.Errors));
    }

    /// <summary>
    /// Makes a new operation for every move, so what carries over from one move to the next is kept
    /// in the unit and the tiles and not in the operation.
    /// </summary>
    private void Move(IEntity unit, int column, MoveUnitOptions options = default) =>
        _bench.Make((a, b, c) => new MoveUnitOperation(a, b, c)).Execute(unit, new(_bench.Tiles[column]), null, options);

    [Fact]
    public void AWalkIsToldStepByStep()
    {
        var unit = _bench.Unit(_bench.Human, 0);
        var steppable = _bench.Steppable(3);
        Move(unit, 3);
        // From column 0 to 3 there are three steps, for 1, 2 and 3, and the last alone is marked
        // as such.
        Assert.Equal(
            new[] { 1, 2, 3 }.Select(column => $"ChangePosition {(int)unit.Id} Unit_Foot_Tile_Id_1={(int)_bench.Tiles[column].Id} Is_Last_Tile={(column == 3 ? 1 : 0)}"),
            _bench.StepsOf(StepType.ChangePosition));
        Assert.True(steppable.IsDead(_bench.State));
        Assert.Same(unit, _bench.Tiles[3].GetUnit(_bench.State));
        Assert.True(_bench.Tiles[0].IsEmpty());
        Assert.Equal((3, 3), (unit.GetComponent<UnitComponent>().TilesMovedThisTurn, unit.GetComponent<UnitComponent>().TotalTilesMoved));
        Assert.True(unit.DidMove() && unit.DidFinishMoving());
        // The steppable unit is removed after PreUnitMove and before the position events. Those
        // are raised once for the whole walk, not for each of its three tiles.
        Assert.Equal(
            [EventTriggerType.PreUnitMove, EventTriggerType.UnitRemoved, EventTriggerType.UnitPositionChanged_1, EventTriggerType.UnitAfterMove,
                EventTriggerType.UnitPositionChanged_2, EventTriggerType.ArrivedAtFinalTile],
            _bench.Triggers);
        // Tiles reserved for the walk have to be free again at its end, or nobody else could enter
        // them.
        Assert.DoesNotContain(_bench.Tiles, tile => tile.IsTileReserved());

        _bench.Steps.Clear();
        // A move to the tile on which the unit stands writes no step and adds nothing to the
        // distance.
        Move(unit, 3);
        Assert.Empty(_bench.Steps);
        Move(unit, 1);
        // Going back from 3 to 1 adds 2 to the earlier 3. Distance is summed up, not measured from
        // the start.
        Assert.Equal((5, 5), (unit.GetComponent<UnitComponent>().TilesMovedThisTurn, unit.GetComponent<UnitComponent>().TotalTilesMoved));
        Assert.Empty(_bench.Errors);
    }

    /// <summary>
    /// PreUnitMove is raised before the unit leaves its tile, and whatever happens there must be
    /// looked at again afterwards. A new target is followed to column 4; in the other cases the
    /// unit stays on 0.
    /// </summary>
    [Theory]
    [InlineData("redirected", 4)]
    [InlineData("killed", 0)]
    [InlineData("cancelled", 0)]
    [InlineData("occupied", 0)]
    public void AbilitiesMayChangeAMoveBeforeItHappens(string how, int endsAt)
    {
        var unit = _bench.Unit(_bench.Human, 0);
        _bench.OnTrigger = trigger =>
        {
            if (trigger != EventTriggerType.PreUnitMove) return;
            if (how == "redirected") _bench.Make((a, b, c) => new OverrideMovementTargetOperation(a, b, c)).Execute(unit, [_bench.Tiles[4]]);
            if (how == "killed") _bench.Kill(unit);
            if (how == "cancelled") unit.GetComponent<MovementComponent>().PendingPosition = null;
            if (how == "occupied")
            {
                // The target is reserved for the moving unit at this point. The reservation has to
                // go before somebody else can be put there.
                _bench.Tiles[2].RemoveReserveForUnit(unit);
                _bench.Unit(_bench.Computer, 2);
            }
        };
        Move(unit, 2);
        Assert.Equal([endsAt], _bench.ColumnsOf(unit));
        Assert.Equal(how == "redirected", _bench.StepsOf(StepType.ChangePosition).Length > 0);
        // Holds for a move that is given up as well: a reservation left behind would block the
        // tile for the rest of the match.
        Assert.DoesNotContain(_bench.Tiles, tile => tile.IsTileReserved());
        // A redirected move does not raise the event for its new target. Otherwise an ability that
        // redirects could set itself off again.
        Assert.True(_bench.Triggers.Count(trigger => trigger == EventTriggerType.PreUnitMove) <= 1);
    }

    [Fact]
    public void ASimulatedMoveLeavesNoTrace()
    {
        var unit = _bench.Unit(_bench.Human, 0);
        // The position really changes, so that a simulation can work with it, but no step, event
        // or flag may tell of it.
        _bench.State.InSimulationMode = true;
        Move(unit, 2);
        Assert.Equal([2], _bench.ColumnsOf(unit));
        Assert.Empty(_bench.Steps);
        Assert.Empty(_bench.Triggers);
        Assert.False(unit.DidMove());
    }

    /// <summary>
    /// The target is pushed from 2 towards 3. It stays and is hurt when a unit, a temporary tile or
    /// the edge of the board stops it. Up a cliff it moves and is hurt nonetheless, and a steppable
    /// unit is crushed without harm to the target. Whoever stands behind is hurt along with it if
    /// an enemy of the caster, but not if a friend.
    /// </summary>
    [Theory]
    [InlineData("", 3, "")]
    [InlineData("enemy behind", 2, "target enemy")]
    [InlineData("friend behind", 2, "target")]
    [InlineData("cliff behind", 3, "target")]
    [InlineData("temporary tile behind", 2, "target")]
    [InlineData("steppable behind", 3, "")]
    [InlineData("nothing behind", 2, "target")]
    public void APushEndsInDamageWhereSomethingIsInTheWay(string board, int endsAt, string damaged)
    {
        var caster = _bench.Unit(_bench.Human, 1);
        var target = _bench.Unit(_bench.Computer, 2);
        var behind = board switch
        {
            "enemy behind" => _bench.Unit(_bench.Computer, 3),
            "friend behind" => _bench.Unit(_bench.Human, 3),
            "steppable behind" => _bench.Steppable(3),
            _ => null,
        };
        if (board == "cliff behind") _bench.Tiles[3].GetComponent<TileComponent>().Elevation = 1;
        _bench.Tiles[3].GetComponent<TileComponent>().IsTemporary = board == "temporary tile behind";
        // Column 5 is offered as well and is free, yet a target stopped at 3 must not go there
        // instead. The empty list stands for the edge of the board.
        _bench.Query["GetMinimumTiles180Behind"] = _ => board == "nothing behind" ? new List<IEntity>() : [_bench.Tiles[3], _bench.Tiles[5]];

        _bench.Make((a, b, c) => new DisplaceUnitOperation(a, b, c)).Execute(caster, target, DisplaceDirection.Push, 1, null, true, null);
        Assert.Equal([endsAt], _bench.ColumnsOf(target));
        // The target's damage comes before that of the unit behind, and the comparison keeps this
        // order.
        var hit = damaged.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(who => $"Damage {(int)(who == "target" ? target : behind!).Id} 7");
        Assert.Equal(hit, _bench.Steps.Where(step => step.StartsWith("Damage", StringComparison.Ordinal)));
        Assert.Equal(board == "steppable behind", behind?.IsDead(_bench.State) ?? false);
        Assert.Equal(0, _bench.Draws);
    }

    [Fact]
    public void SwappedUnitsStandOnEachOthersTiles()
    {
        var caster = _bench.Unit(_bench.Human, 1);
        var target = _bench.Unit(_bench.Computer, 4);
        var displace = _bench.Make((a, b, c) => new DisplaceUnitOperation(a, b, c));
        displace.Execute(caster, target, DisplaceDirection.Switch, null, null, false, null);
        Assert.Equal((4, 1), (_bench.ColumnsOf(caster)[0], _bench.ColumnsOf(target)[0]));
        Assert.Same(caster, _bench.Tiles[4].GetUnit(_bench.State));
        Assert.Same(target, _bench.Tiles[1].GetUnit(_bench.State));

        // The target now stands on column 1, so a swap would bring the caster onto a temporary
        // tile. With an enemy that is refused, and the caster stays on 4.
        _bench.Tiles[1].GetComponent<TileComponent>().IsTemporary = true;
        displace.Execute(caster, target, DisplaceDirection.Switch, null, null, false, null);
        Assert.Equal([4], _bench.ColumnsOf(caster));
        var friend = _bench.Unit(_bench.Human, 3);
        // Again the tile that the caster would get is temporary, but its partner is a friend, and
        // the swap from 4 to 3 goes through.
        _bench.Tiles[3].GetComponent<TileComponent>().IsTemporary = true;
        displace.Execute(caster, friend, DisplaceDirection.Switch, null, null, false, null);
        Assert.Equal((3, 4), (_bench.ColumnsOf(caster)[0], _bench.ColumnsOf(friend)[0]));
        // Tried with the pair that has just changed places, so the refusal can come from the new
        // trait alone.
        friend.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Immovable);
        displace.Execute(caster, friend, DisplaceDirection.Switch, null, null, false, null);
        Assert.Equal((3, 4), (_bench.ColumnsOf(caster)[0], _bench.ColumnsOf(friend)[0]));
        // There is no room for a large one where another stood.
        var large = _bench.Unit(_bench.Human, 0, 2);
        displace.Execute(large, caster, DisplaceDirection.Switch, null, null, false, null);
        // A unit with two feet cannot stand on the single tile of the other, so it keeps both of
        // its own.
        Assert.Equal([0, 2], _bench.ColumnsOf(large));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoeverSwapsWithADeadUnitLeavesAnEmptyTile(bool casterDies)
    {
        var caster = _bench.Unit(_bench.Human, 1);
        var target = _bench.Unit(_bench.Computer, 4);
        // When the caster dies, the survivor is the target, which goes from 4 to 1. When the
        // target dies, the caster goes from 1 to 4.
        var (dead, survivor, from, to) = casterDies ? (caster, target, 4, 1) : (target, caster, 1, 4);
        // Sets the flag without running a removal, so the dead unit still takes up its tile when
        // the swap begins.
        dead.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        _bench.Make((a, b, c) => new DisplaceUnitOperation(a, b, c)).Execute(caster, target, DisplaceDirection.Switch, null, null, false, null);
        Assert.Equal([to], _bench.ColumnsOf(survivor));
        Assert.Same(survivor, _bench.Tiles[to].GetUnit(_bench.State));
        Assert.True(_bench.Tiles[from].IsEmpty());
    }

    [Fact]
    public void AUnitIsRemovedOnce()
    {
        var unit = _bench.Unit(_bench.Human, 0);
        _bench.Processor.RemoveUnit(unit, false, false);
        Assert.True(_bench.Tiles[0].IsEmpty());
        Assert.Equal([0], _bench.ColumnsOf(unit)); // it still knows where it stood
        var player = _bench.Human.GetComponent<PlayerComponent>();
        Assert.Empty(player.UnitIds);
        // The id moves from one list to the other, so the player can still tell who was lost.
        Assert.Equal([unit.Id], player.RemovedUnitIds);
        _bench.Steps.Clear();
        _bench.Processor.RemoveUnit(unit, false, false);
        // The second removal has to stop before it writes a step; an error is all that is left of
        // it.
        Assert.Empty(_bench.Steps);
        Assert.Equal("RemoveUnitOperation: Trying to remove a unit that has already been removed", Assert.Single(_bench.Errors));
    }

    [Fact]
    public void AUnitWithoutOwnerCanBeRemoved()
    {
        var unit = _bench.Processor.AddUnit("rock", [_bench.Tiles[0].Id], EntityId.NO_ENTITY, SpawnSource.InitialOperations).UnitAdded!;
        _bench.Processor.RemoveUnit(unit, false, false);
        Assert.True(_bench.Tiles[0].IsEmpty());
        // There is no player whose turn could be recorded, so the number is -1 and the removal
        // goes through without an owner.
        Assert.Equal(-1, unit.GetComponent<UnitComponent>().DefeatedTurnNumber);
    }

    [Fact]
    public void ALargeUnitKeepsTheTileItDoesNotLeave()
    {
        var unit = _bench.Unit(_bench.Human, 0, 1);
        // Column 1 belongs to the old place and to the new one. Emptying the old tiles after
        // taking the new ones would wipe the unit off a tile on which it stands.
        _bench.Processor.SetUnitPosition(unit, [_bench.Tiles[1], _bench.Tiles[2]], resetPreviousTile: true);
        Assert.Equal([true, false, false], _bench.Tiles.Take(3).Select(tile => tile.IsEmpty()));
        // One tile for a unit with two feet is refused as a whole, and it stays where the first
        // call put it.
        _bench.Processor.SetUnitPosition(unit, _bench.Tiles[4], resetPreviousTile: true);
        Assert.Equal([1, 2], _bench.ColumnsOf(unit));
        Assert.Contains("different feet count", Assert.Single(_bench.Errors));
    }

    [Fact]
    public void OnlyAPlayersMachineCostsAmmunition()
    {
        var add = _bench.Make((a, b, c) => new AddMachineOperation(a, b, c));
        // No platform exists yet, so the machine has no place to go: null is returned and an error
        // recorded.
        Assert.Null(add.Execute("cannon", _bench.Human.Id, default));
        Assert.Single(_bench.Errors);

        _bench.Configure = machine =>
        {
            var abilities = machine.GetComponent<ActiveAbilityComponent>();
            abilities.Add(ActiveAbilityType.NormalAttack, new(1));
            abilities.Add(ActiveAbilityType.Heal, new(1));
            abilities.PrimaryMachineAbilityType = ActiveAbilityType.Heal;
        };
        foreach (var (player, position) in new[] { (_bench.Human, MachineOfWarPosition.Bottom), (_bench.Computer, MachineOfWarPosition.Top) })
        {
            var platform = Blueprints.MachineOfWarPlatform((EntityId)_bench.State.GetMatch().NextId());
            platform.GetComponent<MachinePlatformComponent>().Position = position;
            _bench.State.Add(platform);
            _bench.State.AddToPools(platform, EntityPool.MachinePlatforms);
            _bench.Query["GetPositionMachineForPlayer"] = _ => position;
            // The player is said to be short of ammunition. That makes the human's ability
            // unusable, while the computer's, which has no cost, must not be touched by the
            // answer.
            _bench.Query["HasPlayerEnoughAmmo"] = _ => false;
            var machine = add.Execute("cannon", player.Id, default)!;
            // The cost of 3 is set on the primary ability, which is Heal here, and the normal
            // attack stays without one.
            Assert.Equal([null, player == _bench.Human ? 3 : null], machine.GetComponent<ActiveAbilityComponent>().Abilities.Select(ability => ability.AmmoCost));
            Assert.Equal((machine.Id, machine.Id), (player.GetComponent<PlayerComponent>().MachineId, platform.GetComponent<MachinePlatformComponent>().MachineId));
            Assert.Equal(player == _bench.Computer, machine.GetComponent<ActiveAbilityComponent>().Abilities.Last().HasEnoughAmmo);
            if (player == _bench.Human)
            {
                // The last shot may take all that is left.
                var spend = _bench.Make((a, b, c) => new SpendAmmoOperation(a, b, c));
                // With 6 at the start, the first shot leaves 3, which is exactly enough for
                // another. The second leaves 0, and the ability is no longer affordable.
                player.GetComponent<PlayerComponent>().Ammo = 6;
                foreach (var isEnough in new[] { true, false })
                {
                    spend.Execute(machine, 3);
                    Assert.Equal(isEnough, machine.GetComponent<ActiveAbilityComponent>().Abilities.Last().HasEnoughAmmo);
                }
                // A third shot is refused whole: the ammunition stays at 0 instead of going
                // negative, and the used amount stays at 6.
                spend.Execute(machine, 3);
                Assert.Equal("Trying spend ammo player doesn't have", _bench.Errors[^1]);
                Assert.Equal((0, 6), (player.GetComponent<PlayerComponent>().Ammo, player.GetComponent<PlayerComponent>().UsedAmmo));
            }

            var destroy = _bench.Make((a, b, c) => new DestroyMachineOperation(a, b, c));
            destroy.Execute(machine, machine);
            Assert.True(machine.HasFlag(UnitFlag.Dead) && !_bench.State.IsInPool(machine, EntityPool.AliveMachines));
            Assert.Equal([EventTriggerType.PreMachineDestroyed, EventTriggerType.MachineDestroyed], _bench.Triggers.TakeLast(2));
            // The player's link and the platform's are both cleared, the one to NO_ENTITY and the
            // other to null. Code that looks for a free platform has to test for null.
            Assert.Equal((EntityId.NO_ENTITY, null), (player.GetComponent<PlayerComponent>().MachineId, platform.GetComponent<MachinePlatformComponent>().MachineId));
            // Earlier parts of the test left errors behind, which would upset the count of one
            // below.
            _bench.Errors.Clear();
            destroy.Execute(machine, machine);
            Assert.StartsWith("KillUnitOperation: Trying to kill a unit that has already been killed", Assert.Single(_bench.Errors));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AWaveComesOneByOneOrAtOnce(bool atOnce)
    {
        var player = _bench.Human.GetComponent<PlayerComponent>();
        // Three units are due in turn 1 and one in turn 2. With the index as spawn point, the
        // first three belong on columns 0, 1 and 2.
        for (var i = 0; i < 3; i++) player.AddUnitToSpawnInTurn(1, new UnitToSpawn { UnitId = "unit" + i });
        player.AddUnitToSpawnInTurn(2, new UnitToSpawn { UnitId = "late" });
        _bench.Query["GetSpawnPointsForPlayer"] = _ =>
            new List<SpawnPointConfiguration> { new() { Column = 0 }, new() { Column = 1 }, new() { Column = 2 }, new() { Column = 3 } };
        var spawn = new SpawnUnitsOfTurnOperation(_bench.Services, _bench.State, _bench.Processor, atOnce, useSpawnPointFromUnitIndex: true);

        // One call brings the whole wave or a single unit, hence one call or three. Both ways have
        // to end with the same units on the same tiles and with one event for the finished wave.
        for (var call = 0; call < (atOnce ? 1 : 3); call++) spawn.Execute();
        Assert.Equal([0, 1, 2], player.Waves[1].SpawnedUnits.Select(id => _bench.ColumnsOf(_bench.State.Get(id)!)[0]));
        Assert.Equal(3, _bench.Draws);
        Assert.Single(_bench.Triggers, EventTriggerType.CompletedSpawningWave);
        // Units that come at once act straight away, three in all; those that come singly get no
        // action from this operation.
        Assert.Equal(atOnce ? 3 : 0, _bench.Operations.Calls.Count(call => call.Operation == "ComputerAction"));
        Assert.Equal(atOnce ? 0 : 1, _bench.Steps.Count(step => step.StartsWith("SpawnUnitsOfTurn", StringComparison.Ordinal)));
        // The wave is complete, so one more call must not reach into that of turn 2.
        spawn.Execute();
        Assert.Single(player.Waves[2].RemainingSpawns);
        Assert.False(_bench.State.GetMatchTurn().IsTurnChangeBlocked);
    }

    [Fact]
    public void WhoeverFindsNoRoomComesWithALaterTurn()
    {
        var player = _bench.Human.GetComponent<PlayerComponent>();
        for (var i = 0; i < 3; i++) player.AddUnitToSpawnInTurn(1, new UnitToSpawn { UnitId = "unit" + i });
        // The query returns this very list, so the point added later is seen by the next call
        // without replacing the query.
        List<SpawnPointConfiguration> points = [new() { Column = 0 }, new() { Column = 1 }];
        _bench.Query["GetSpawnPointsForPlayer"] = _ => points;
        var spawn = new SpawnUnitsOfTurnOperation(_bench.Services, _bench.State, _bench.Processor, useAtomicGroup: true, useSpawnPointFromUnitIndex: false);
        spawn.Execute();
        // Two points for three units: the third is kept for later and not dropped, and the wave
        // does not count as complete yet.
        Assert.Equal((2, 1), (player.Waves[1].SpawnedUnits.Count, player.Waves[1].RemainingSpawns.Count));
        Assert.DoesNotContain(EventTriggerType.CompletedSpawningWave, _bench.Triggers);
        points.Add(new() { Column = 2 });
        spawn.Execute();
        Assert.Equal((3, 0), (player.Waves[1].SpawnedUnits.Count, player.Waves[1].RemainingSpawns.Count));
        Assert.Single(_bench.Triggers, EventTriggerType.CompletedSpawningWave);
    }

    [Fact]
    public void ADeadUnitReturnsWithTheHealthOfOneMember()
    {
        var unit = _bench.Unit(_bench.Human, 0);
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Hero);
        var resurrect = _bench.Make((a, b, c) => new ResurrectUnitOperation(a, b, c));
        // The maximum is asked for, to show that the result is limited by the unit and not by the
        // request.
        resurrect.Execute(unit, HealType.Any, [_bench.Tiles[2]], int.MaxValue, null, default);
        Assert.Equal("Trying to resurrect a unit that is not dead", Assert.Single(_bench.Errors));

        _bench.Kill(unit);
        // Added on top of the flags from the kill, because the return has to clear these as well.
        foreach (var flag in new[] { UnitFlag.Downed, UnitFlag.Overkilled }) unit.GetComponent<UnitFlagsComponent>().Add(flag);
        var stuns = unit.GetComponent<EffectsOwnedComponent>().ActiveEffectIds;
        stuns.Add((EntityId)12345);
        // Stands in for the real removal of effects and empties the list, so the list is empty at
        // the end only if the operation asks for it.
        _bench.Operations["RemoveEffects"] = _ =>
        {
            stuns.Clear();
            return null;
        };
        var steppable = _bench.Steppable(2);
        _bench.Unit(_bench.Computer, 4);
        // Column 4 is occupied by an enemy, and 3 with 5 is one tile too many for a unit with a
        // single foot. Both attempts must leave the unit dead.
        foreach (var places in new[] { new[] { 4 }, [3, 5] }) resurrect.Execute(unit, HealType.Any, [.. places.Select(column => _bench.Tiles[column])], int.MaxValue, null, default);
        Assert.True(unit.IsDead(_bench.State));
        resurrect.Execute(unit, HealType.Any, [_bench.Tiles[2]], int.MaxValue, ActiveAbilityType.Heal, new() { SkipEndTurn = true });
        Assert.True(unit.IsAlive(_bench.State));
        Assert.Empty(stuns);
        Assert.True(steppable.IsDead(_bench.State));
        // It can be hurt, die and return once more, and neither counts for the killer's score again.
        Assert.Equal([UnitFlag.Resurrected], unit.GetComponent<UnitFlagsComponent>().Flags);
        Assert.False(_bench.State.IsInPool(unit, EntityPool.DeadUnits));
        Assert.Empty(_bench.Human.GetComponent<PlayerComponent>().RemovedUnitIds);
        // Counted over the failed attempts too, so a refused return must not register the unit.
        Assert.Single(_bench.Operations.Calls, call => call.Operation == "RegisterEntityForTriggers");
        // The request for int.MaxValue ends at 60 health and one member.
        Assert.Equal((2, 60), (_bench.ColumnsOf(unit)[0], unit.GetStat(StatType.Health, StatPart.Current)));
        Assert.False(unit.DidAttack());
        Assert.Single(_bench.Operations.Calls, call => call.Operation == "InitializeActorAbilities");
        Assert.Equal([unit.Id], _bench.Human.GetComponent<PlayerComponent>().UnitIds);
        // A hero that comes back without a draft adds to the debt, just as one called by an
        // ability does.
        Assert.Equal(1, _bench.Human.GetComponent<DraftingComponent>().DraftingUnitDebt);
        Assert.Equal(
            $"Resurrect {(int)unit.Id} Unit_Owner_Id={(int)_bench.Human.Id} Unit_IsSummoned=0 Unit_Foot_Tile_Id_1={(int)_bench.Tiles[2].Id} " +
            $"UnitStats_NumberOfMembers=1 Active_Ability_Type={(int)ActiveAbilityType.Heal}",
            Assert.Single(_bench.StepsOf(StepType.Resurrect)));

        // Nobody may be chosen in the place of whoever is back.
        _bench.Kill(unit);
        var drafting = _bench.Human.GetComponent<DraftingComponent>();
        drafting.UnitsDeadBeforeLastDrafting.Add(unit.Id);
        resurrect.Execute(unit, HealType.Any, [_bench.Tiles[0]], int.MaxValue, null, default);
        // The unit was noted as dead before the last drafting. It is struck from that list when it
        // returns, and the debt stays at 1 instead of growing with every return.
        Assert.Equal((true, 0, 1), (unit.IsAlive(_bench.State), drafting.UnitsDeadBeforeLastDrafting.Count, drafting.DraftingUnitDebt));
    }

    [Fact]
    public void ARevivedUnitGoesWhereTheAbilitySays()
    {
        var unit = _bench.Unit(_bench.Human, 0);
        // Health and members are at 0, but the unit was not killed or removed, so it still holds
        // its tile and its place with the player.
        unit.GetComponent<HealthComponent>().RemainingValue = 0;
        unit.GetComponent<NumberOfMembersComponent>().RemainingValue = 0;
        foreach (var flag in new[] { UnitFlag.Downed, UnitFlag.Overkilled }) unit.GetComponent<UnitFlagsComponent>().Add(flag);
        unit.GetComponent<UnitComponent>().PendingRevive = new()
        {
            Health = 500, Position = new(_bench.Tiles[5]), TriggeringCaster = unit.Id, TriggeringAbilityOrEffect = TriggeredAbilityType.FinalJustice,
        };
        var revive = _bench.Make((a, b, c) => new ReviveUnitOperation(a, b, c));
        revive.Execute(unit);
        Assert.Equal((5, 60, 1), (_bench.ColumnsOf(unit)[0], unit.GetStat(StatType.Health, StatPart.Current), unit.GetNumberOfMembers()));
        Assert.True(_bench.Tiles[0].IsEmpty());
        // Unlike a resurrection, a revival leaves no flag behind.
        Assert.Empty(unit.GetComponent<UnitFlagsComponent>().Flags);
        // Effects have to go before the turn is finished, or finishing it could still count them
        // down or set them off.
        Assert.Equal(["RemoveEffects", "FinishUnitTurn"], _bench.Operations.Calls.Select(call => call.Operation).Where(name => name is "RemoveEffects" or "FinishUnitTurn"));
        // The ability that caused the revival opens the outer group, with the revival itself
        // inside, and both are closed at the end.
        Assert.Equal([$"Ability_Power {(int)unit.Id} FinalJustice {{", $"ReviveUnit {(int)unit.Id} {{"], _bench.Steps.Take(2));
        Assert.Equal(["}", "}"], _bench.Steps.TakeLast(2));
        // The first call used up the pending revive, so a second one finds nothing to do and
        // records an error.
        revive.Execute(unit);
        Assert.Equal("ReviveUnitOperation: Trying to revive a unit but it has no pending revive", Assert.Single(_bench.Errors));
    }

    [Fact]
    public void StatChangesAreToldAndRaiseEachEventOnce()
    {
        var unit = _bench.Unit(_bench.Human, 0);
        var effect = (EntityId)77;
        _bench.Processor.TransformUnit(
            unit,
            [
                new(StatType.Attack, StatPart.Initial, 50), new(new(StatType.Attack, StatPart.Modification), 3, effect),
                new(new(StatType.Movement, StatPart.Override), 4, false, effect), new(StatType.NumberOfMembers, StatPart.Initial, 2),
            ],
            isHidden: true);
        // Four changes make a single step, and the number of members is not written to it. Two of
        // them concern the attack, yet AttackChanged is raised once.
        Assert.Equal(
            [$"ChangeStats {(int)unit.Id} UnitStats_Transformed=1 UnitStats_Modification_Hidden=1 UnitStats_Attack=50 UnitStats_Attack_Modification=3 " +
                "UnitStats_Attack_Modification_Change=3 UnitStats_Attack_Modification_Entity=77 UnitStats_Movement_Override=4 " +
                "UnitStats_Movement_Override_IsModifiable=0 UnitStats_Movement_Override_Entity=77"],
            _bench.Steps);
        Assert.Equal([EventTriggerType.AttackChanged], _bench.Triggers);

        _bench.Steps.Clear();
        _bench.Processor.TransformUnit(unit, [new(new(StatType.Attack, StatPart.MultiplierModification), 10, (EntityId)78)], false);
        _bench.Processor.TransformUnit(unit, [new(StatType.Attack, StatPart.Initial, 100)], false);
        Assert.Equal(3, _bench.Steps.Count);
        // This step follows the rise of the base value to 100. The earlier 3 and 10 percent of 100
        // make 13, so a multiplier is worked out again whenever its base changes; at a base of 50
        // it was worth 5.
        Assert.Equal(
            $"ChangeStats {(int)unit.Id} UnitStats_Attack_Modification=13 UnitStats_Attack_Modification_Change=10 UnitStats_Attack_Modification_Entity=78",
            _bench.Steps[2]);

        var killed = false;
        _bench.Operations["RecordKill"] = _ => killed = true;
        // Setting health to 0 directly must still count as a kill, and not leave a unit without
        // health on the board.
        _bench.Processor.TransformUnit(unit, [new(StatType.Health, StatPart.Current, 0)], false);
        Assert.True(killed);
        Assert.Throws<NotImplementedException>(() => _bench.Processor.TransformUnit(unit, [new(StatType.Attack, StatPart.Missing, 0)], false));
    }

    /// <summary>
    /// The share of health is carried over to the new maximum: 30 of 100 becomes 48 of 160. One of
    /// 100 gives 1.2 at a maximum of 120 and 0.1 at 10, and both end at 1, so a living unit does
    /// not die of rounding.
    /// </summary>
    [Theory]
    [InlineData(30, 160, 48)]
    [InlineData(1, 120, 1)]
    [InlineData(1, 10, 1)]
    [InlineData(0, 160, 0)] // the dead stay dead
    public void AnotherRarityKeepsTheShareOfHealth(int health, int newMaximum, int expected)
    {
        _bench.Configure = unit => unit.GetComponent<UnitComponent>().Id = "hero:3";
        var unit = _bench.Unit(_bench.Human, 0);
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Hero);
        unit.GetComponent<HealthComponent>().RemainingValue = health;
        if (health == 0) unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        // Answers for hero:Epic alone, so the configuration is found by putting the rarity in
        // place of the 3 after the colon.
        _bench.Query["GetUnitConfig"] = args => (string)args[0]! == "hero:Epic" ? new UnitConfiguration { Health = newMaximum, Damage = 9, Power = 5 } : null;
        var raise = _bench.Make((a, b, c) => new TransformPlayerToRarityOperation(a, b, c));
        raise.Execute(_bench.Human, Rarity.Epic);
        Assert.Equal((expected, 9, 5), (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Attack, StatPart.Current), unit.GetComponent<UnitComponent>().Power));
        _bench.Steps.Clear();
        // There is no configuration for this rarity, so the unit stays as it is and no step is
        // written.
        raise.Execute(_bench.Human, Rarity.Rare);
        Assert.Empty(_bench.Steps);
    }
}
