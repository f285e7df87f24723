/*
 * Exercises the container that holds a battle's entities, pools, pending deaths, queued events and
 * phases. Most tests fill the shared field _state by hand, which works because xUnit builds a new
 * instance of the class for each test; the copy test needs placed units and uses a TestBoard
 * instead. Several tests pin order, since entities, pools and deaths come back in the order in
 * which they were added.
 */
namespace KalnBattle.Tests;

public class MatchStateTests
{
    private readonly MatchState _state = new();

    [Fact]
    public void FindsEntitiesByIdAndComponent()
    {
        Assert.True(_state.IsEmpty());
        Assert.Empty(_state.GetPool(EntityPool.Tiles));
        Assert.Empty(_state.GetAllWith<TileComponent>());
        // Asking for a pool or a component that nothing has must not leave anything behind that
        // makes the state count as filled.
        Assert.True(_state.IsEmpty());

        IEntity tile = Blueprints.Tile((EntityId)7), other = Blueprints.Tile((EntityId)4);
        _state.Add(tile);
        _state.Add(other);
        Assert.Same(tile, _state.Get((EntityId)7));
        Assert.Null(_state.Get((EntityId)5));
        // An unused id between known ones, an id far above them and NO_ENTITY all give null
        // instead of an exception.
        Assert.Null(_state.Get((EntityId)5000));
        Assert.Null(_state.Get(EntityId.NO_ENTITY));
        // The order is that of adding, 7 before 4, and not that of the ids.
        Assert.Equal([tile, other], _state.GetAllWith<TileComponent>());
        Assert.Same(tile, _state.GetWith<TileComponent>());
        Assert.Throws<InvalidOperationException>(() => _state.GetWith<MatchComponent>());
    }

    [Fact]
    public void TheFirstAnnouncementOfADeathCounts()
    {
        IEntity first = Blueprints.Unit((EntityId)1), second = Blueprints.Unit((EntityId)2), killed = Blueprints.Unit((EntityId)3);
        // A death without a killer is listed with killer id 0. The unit with id 3 is announced
        // twice, and the second announcement changes neither its killer, 1, nor its place in the
        // list.
        _state.AddDeath(null, first, null);
        _state.AddDeath(first, killed, null);
        _state.AddDeath(second, killed, null);
        _state.AddDeath(null, second, null);
        Assert.Equal([(0, 1), (1, 3), (0, 2)], _state.GetPendingDeaths().Select(death => ((int)death.KillerId, (int)death.KilledId)));
        _state.RemoveDeath(killed);
        Assert.Equal([1, 2], _state.GetPendingDeaths().Select(death => (int)death.KilledId));
        // Once a death has been removed, the same unit can be announced again, so the list grows
        // from 2 back to 3.
        _state.AddDeath(second, killed, null);
        Assert.Equal(3, _state.GetPendingDeaths().Count);
    }

    [Fact]
    public void HoldsEventsBackWhileTheyMustWait()
    {
        // Atomic mode delays events without dropping them: the one added here comes out as soon as
        // the counter is back at zero.
        _state.IncreaseAtomicModeCounter();
        _state.AddBattleEvent(new(BattleEventType.Removal, (EntityId)4));
        Assert.False(_state.TryDequeueBattleEvent(out _));
        _state.DecreaseAtomicModeCounter();
        Assert.True(_state.TryDequeueBattleEvent(out var battleEvent));
        Assert.Equal("BattleEvent Type=Removal Trigger=Custom EntityId=4", battleEvent.ToString());

        _state.PauseAutomaticEffectUpdates();
        // Three refreshes go in and two come out: the repeated Custom one for the same entity is
        // merged, while the Forced one differs in its trigger and stays.
        _state.AddEffectRefreshEvent(new(RefreshEffectTrigger.Custom, (EntityId)4));
        _state.AddEffectRefreshEvent(new(RefreshEffectTrigger.Custom, (EntityId)4));
        _state.AddEffectRefreshEvent(new(RefreshEffectTrigger.Forced, (EntityId)4));
        Assert.False(_state.TryDequeueEffectRefreshEvent(out _));
        _state.UnpauseAutomaticEffectUpdates();
        Assert.True(_state.TryDequeueEffectRefreshEvent(out _));
        Assert.True(_state.TryDequeueEffectRefreshEvent(out _));
        Assert.False(_state.TryDequeueEffectRefreshEvent(out _));
    }

    [Fact]
    public void PoolsHoldAnEntityOnceInOrder()
    {
        IEntity a = Blueprints.Unit((EntityId)1), b = Blueprints.Unit((EntityId)2);
        _state.AddToPools(b, EntityPool.AllUnits, EntityPool.AliveUnits);
        _state.AddToPools(a, EntityPool.AllUnits, EntityPool.AliveUnits);
        // Adding b again neither duplicates it nor moves it behind a.
        _state.AddToPools(b, EntityPool.AllUnits);
        Assert.Equal([b, a], _state.GetPool(EntityPool.AllUnits));
        // b was never in DeadUnits, and removing it from there does no harm.
        _state.RemoveFromPools(b, EntityPool.AliveUnits, EntityPool.DeadUnits);
        Assert.Equal([a], _state.GetPool(EntityPool.AliveUnits));
        Assert.False(_state.IsInPool(b, EntityPool.AliveUnits));
        Assert.True(_state.IsInPool(b, EntityPool.AllUnits));
    }

    [Fact]
    public void ACopyHasTheEntitiesAndNothingThatWaits()
    {
        var board = new TestBoard(3, 3);
        var player = board.AddPlayer(TeamId.Team1_Default);
        IEntity dead = board.AddUnit(player, board.Tile(0, 0)), unit = board.AddUnit(player, board.Tile(1, 1));
        // The unit leaves the pool but keeps its entity, so the copy can be checked for both: one
        // id in AliveUnits, two units by component.
        board.State.RemoveFromPools(dead, EntityPool.AliveUnits);
        board.State.AddDeath(null, unit, null);
        board.State.StartAttack(new());
        board.State.IncreaseAtomicModeCounter();

        // Pools and entities are carried over, whereas deaths, the current attack and atomic mode
        // start empty.
        var copy = board.State.Copy();
        Assert.Empty(copy.GetPendingDeaths());
        Assert.Null(copy.GetCurrentAttack());
        Assert.False(copy.InAtomicMode);
        Assert.Equal([unit.Id], copy.GetPool(EntityPool.AliveUnits).GetIds());
        Assert.Equal(board.State.GetAllWith<UnitComponent>().GetIds(), copy.GetAllWith<UnitComponent>().GetIds());
        Assert.NotSame(unit, copy.Get(unit.Id));
        // The two positions belong to different entity objects, each looked up in its own state,
        // and still compare as equal.
        Assert.Equal(copy.Get(unit.Id)!.GetUnitPosition(copy), unit.GetUnitPosition(board.State));

        // Clearing the source shows that the copy does not lean on its collections.
        board.State.Clear();
        Assert.True(board.State.IsEmpty());
        Assert.True(copy.Get(unit.Id)!.IsUnit());
    }

    [Fact]
    public void EndsTheInnermostPhase()
    {
        _state.StartPhase(PhaseType.StartTurn);
        _state.StartPhase(PhaseType.ActiveAbility);
        // ActiveAbility is the innermost phase here, and it is the one that ends although
        // StartTurn is passed: the argument does not choose the phase. With no phase left, the
        // call throws.
        _state.EndPhase(PhaseType.StartTurn);
        Assert.Equal(PhaseType.StartTurn, _state.GetCurrentPhase());
        _state.EndPhase(PhaseType.StartTurn);
        Assert.Null(_state.GetCurrentPhase());
        Assert.Throws<InvalidOperationException>(() => _state.EndPhase(PhaseType.StartTurn));
    }
}
