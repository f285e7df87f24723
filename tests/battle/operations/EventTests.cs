/*
 * Checks which triggered abilities react to a battle event, and when. The operation is built by
 * hand around an almost empty match: one living unit, and a cache stub that answers with whatever
 * Register has put into _reacting. Each test registers abilities, raises an Attack event and
 * compares the names in _ran, to which an ability adds its own when it is executed.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class EventTests
{
    private readonly MatchState _state = new();
    private readonly IEntity _unit = Blueprints.Unit((EntityId)2);
    private readonly List<SortedTriggered> _reacting = [];
    private readonly List<string> _ran = [];
    private readonly EvaluateTriggerOperation _events;

    public EventTests()
    {
        _state.Add(Blueprints.Match((EntityId)1));
        _state.Add(_unit);
        _state.AddToPools(_unit, EntityPool.AliveUnits);
        _unit.GetComponent<HealthComponent>().Initialize(10);
        var cache = Fake.Of<IAbilityAndEffectCache>(out var cacheStub);
        // Asked anew for each event, so abilities registered later are found the next time.
        cacheStub["GetActiveTriggeredAbilitiesAndEffects"] = _ => ListPool<SortedTriggered>.GetDisposable(_reacting);
        var events = Placeholder.Of<IStreamDispatcher>();
        var services = Fake.Of<IEntityServices>(out var servicesStub);
        servicesStub["get_AbilityAndEffectCache"] = _ => cache;
        servicesStub["get_Events"] = _ => events;
        _events = new(services, _state, Placeholder.Of<IOperationProcessor>());
    }

    /// <summary>
    /// Adds an ability of the unit that notes its name and then runs the given action. Names are
    /// compared in the order in which the abilities were registered.
    /// </summary>
    private void Register(string name, bool allowInAtomicMode = false, bool allowForDeadOwner = false, Action? action = null)
    {
        var ability = new Recorder(allowInAtomicMode, allowForDeadOwner, () =>
        {
            _ran.Add(name);
            action?.Invoke();
        });
        ability.Init(TriggeredAbilityType.Parry, new(_state, null!, null!, null!), null!, _state, null!, Placeholder.Of<IOperationProcessor>(), null!);
        _reacting.Add(new SortedTriggeredAbility(_unit, TriggeredAbilityType.Parry, ability));
    }

    [Fact]
    public void InAnAtomicGroupMostReactionsWaitAndEachRunsOnce()
    {
        Register("patient");
        Register("urgent", allowInAtomicMode: true);
        _state.IncreaseAtomicModeCounter();
        _events.Execute(EventTriggerType.Attack, default);
        // Inside the group even the urgent one waits here, since Execute puts the whole event into
        // the queue.
        Assert.Empty(_ran);
        // Runs what is allowed in a group right away and leaves the rest for later.
        _events.ExecuteImmediately(EventTriggerType.Attack, default);
        Assert.Equal(["urgent"], _ran);

        _state.DecreaseAtomicModeCounter();
        _ran.Clear();
        while (_state.TryDequeueBattleEvent(out var battleEvent)) _events.Execute(battleEvent);
        // The first event runs both. The second comes back for the patient one alone, because the
        // urgent one has already reacted to it.
        Assert.Equal(["patient", "urgent", "patient"], _ran);
    }

    [Fact]
    public void TheDeadAndTheSilencedDoNotReact()
    {
        Register("living");
        Register("ghost", allowForDeadOwner: true);
        // Death shows in two places, the pool and the flag, so both are set by hand.
        _state.RemoveFromPools(_unit, EntityPool.AliveUnits);
        _unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        _events.Execute(EventTriggerType.Attack, default);
        Assert.Equal(["ghost"], _ran);
        // Silence goes further than death: even an ability allowed for a dead owner stays quiet.
        _unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.DisableTriggers);
        _events.Execute(EventTriggerType.Attack, default);
        Assert.Equal(["ghost"], _ran);
    }

    [Fact]
    public void WhoComesDuringAnEventHearsOnlyTheNext()
    {
        Register("first", action: () =>
        {
            // Registers once. Without the check the second event would add another late one.
            if (_reacting.Count == 1) Register("late");
        });
        _events.Execute(EventTriggerType.Attack, default);
        Assert.Equal(["first"], _ran);
        _events.Execute(EventTriggerType.Attack, default);
        Assert.Equal(["first", "first", "late"], _ran);
    }

    /// <summary>
    /// The smallest ability that can react. The two rules under test come from the constructor, and
    /// its trigger is a YesTrigger, so those rules decide the outcome.
    /// </summary>
    private sealed class Recorder(bool allowInAtomicMode, bool allowForDeadOwner, Action action) : BaseTriggeredAbility
    {
        public override bool AllowInAtomicMode => allowInAtomicMode;
        public override bool AllowForDeadOwner => allowForDeadOwner;
        protected override IAbilityTrigger CreateTrigger() => new YesTrigger();
        public override void ExecuteBy(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType) => action();
    }
}
