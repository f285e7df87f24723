/*
 * Tests what an active ability does around its behaviour, and when triggered abilities respond to
 * an event. Strike records its context and can be made to throw; NewStrike initialises it with a
 * configured range of 4 and with fakes that note the calls made to them. The trigger tests build
 * their conditions with DSLFactory and ask ShouldTrigger directly, with entities from TestMatch.
 * xUnit makes a new instance for each test case, so state and recorded calls are not shared.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class AbilityBaseTests
{
    private readonly TestMatch _match = new();
    private readonly Fake<IOperationProcessor> _processor = Fake<IOperationProcessor>.New();
    private readonly Fake<ITargetingQuery> _targeting = Fake<ITargetingQuery>.New();
    private readonly DSLFactory _dsl;

    public AbilityBaseTests()
    {
        _dsl = new(_match.State, null!, null!, null!);
        // The block on turn changes is read from the match's turn, so the match must have this
        // component.
        _match.Add(new TurnComponent());
    }

    private sealed class Strike(TargetingOptions options) : AActiveAbility(options, AbilityAttackType.DirectTargetAttack)
    {
        public AbilityEntities Context;
        public bool Fails;

        protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
        {
            // Kept before the throw, so that the context can be checked after a failing run too.
            Context = entities;
            Assert.True(State.GetMatchTurn().IsTurnChangeBlocked);
            if (Fails) throw new InvalidOperationException();
        }
    }

    private Strike NewStrike(TargetingOptions options)
    {
        var strike = new Strike(options);
        strike.Init(
            ActiveAbilityType.ChainLightning, _match.State, null!, null!, new(AbilityConstantType.range, 4), _dsl, null!, _targeting.Object, null!,
            _processor.Object, new NullLogger());
        return strike;
    }

    [Fact]
    public void TheConfiguredRangeHoldsFromTheFirstQuestionOn()
    {
        var strike = NewStrike(TargetingOptions.DefaultAbilityDamageOptions);
        strike.GetPossibleTargetTiles(null!, null!);

        // The third argument is the options that the ability hands to the query; they must carry
        // the range from the configuration.
        Assert.Equal(4, ((TargetingOptions)Assert.Single(_targeting.Calls).Arguments[2]!).Range.OverrideRange);
        Assert.Equal(4, strike.TargetingOptionsForContinue.Range.OverrideRange);
        // The defaults are shared, so the range must go into a copy and leave them untouched.
        Assert.Null(TargetingOptions.DefaultAbilityDamageOptions.Range.OverrideRange);
    }

    [Fact]
    public void AnAbilityThatGoesOnMayStrikeOthersThanWhomItIsForcedTo()
    {
        var strike = NewStrike(TargetingOptions.DefaultAttackDamageOptions);

        // Going on lifts the forced melee target and adds one rule; the other rules stay as they
        // were.
        Assert.Equal(RangedBool.True, strike.TargetingOptions.ForceMeleeTarget);
        Assert.Equal(RangedBool.False, strike.TargetingOptionsForContinue.ForceMeleeTarget);
        Assert.Equal(strike.TargetingOptions.Rules | TargetingRule.AllowIgnoreForcedAttackTarget, strike.TargetingOptionsForContinue.Rules);
        Assert.NotNull(strike.TargetingOptionsForContinue.GetDynamicInvalidTargetReason);
        Assert.Equal(TargetingRule.ValidRequest, strike.GetInvalidTargetReason(null!, [], _match.Tile()).Type);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheTurnCannotChangeWhileAnAbilityRunsAndCanAfterwards(bool fails)
    {
        var strike = NewStrike(TargetingOptions.DefaultAttackDamageOptions);
        strike.Fails = fails;
        var exception = Record.Exception(() => strike.ExecuteOn(new AbilityState(1), default));

        // When the behaviour throws, the exception must reach the caller and not be swallowed.
        Assert.Equal(fails, exception is InvalidOperationException);
        Assert.Equal(ActiveAbilityType.ChainLightning, strike.Context.CurrentAbilityOrEffect?.ActiveAbility);
        // Must hold after a throw as well, or the failed ability would leave the turn blocked.
        Assert.False(_match.State.GetMatchTurn().IsTurnChangeBlocked);
    }

    [Fact]
    public void ATriggeredAbilityTellsOthersAfterItHasRun()
    {
        _dsl.Init(null!, _processor.Object, null!, null!, null!, null!, null!, null!);
        var ability = _dsl.Triggered(_dsl.On(EventTriggerType.Attack, false), new Behaviour(_processor.Object));

        Assert.True(ability.ShouldTrigger(default, EventTriggerType.Attack));
        Assert.False(ability.ShouldTrigger(default, EventTriggerType.AttackHit));
        ability.ExecuteBy(default, default, EventTriggerType.Attack);

        // StartTurn is merely the mark that Behaviour leaves, so its place before
        // EvaluateAbilities shows that others are told after the behaviour has run.
        Assert.Equal([nameof(IOperationProcessor.StartTurn), nameof(IOperationProcessor.EvaluateAbilities)], _processor.Calls.Select(call => call.Operation));
        Assert.Equal(EventTriggerType.UnitTriggeredAbility, _processor.Calls[1].Arguments[0]);
    }

    private sealed class Behaviour(IOperationProcessor expected) : AbilityBehaviour
    {
        public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
        {
            Assert.Same(expected, processor);
            processor.StartTurn();
            return default;
        }
    }

    /// <summary>
    /// Moved stands for a flag that has no say. Overkilled silences the trigger unless onOverkill
    /// is set, and PreUnitDeath does not count as a death even then.
    /// </summary>
    [Theory]
    [InlineData(EventTriggerType.UnitDeath, UnitFlag.Moved, false, true)]
    [InlineData(EventTriggerType.UnitDeath, UnitFlag.Overkilled, false, false)]
    [InlineData(EventTriggerType.UnitDeath, UnitFlag.Overkilled, true, true)]
    [InlineData(EventTriggerType.PreUnitDeath, UnitFlag.Moved, true, false)]
    public void ADeathIsNoticedUnlessItWasOverkill(EventTriggerType happened, UnitFlag flag, bool onOverkill, bool expected)
    {
        var dead = _match.Unit([flag]);
        Assert.Equal(expected, _dsl.OnDeath(onOverkill, true).ShouldTrigger(new(target: dead), happened));
    }

    [Fact]
    public void EventsAreForTheLivingUnlessTheOwnerIsNoUnit()
    {
        var dead = _match.Unit([UnitFlag.Dead]);
        var alive = _match.Unit();

        // On asks for a living owner unless told otherwise: passing _dsl.False lifts that, and the
        // form with two events does not ask for it. A tile is no unit and so cannot fail the
        // question.
        Assert.True(_dsl.On(EventTriggerType.Attack).ShouldTrigger(new(owner: alive), EventTriggerType.Attack));
        Assert.False(_dsl.On(EventTriggerType.Attack).ShouldTrigger(new(owner: dead), EventTriggerType.Attack));
        Assert.True(_dsl.On(EventTriggerType.Attack, _dsl.False).ShouldTrigger(new(owner: dead), EventTriggerType.Attack));
        Assert.True(_dsl.On(EventTriggerType.Attack).ShouldTrigger(new(owner: _match.Tile()), EventTriggerType.Attack));
        Assert.True(_dsl.On(EventTriggerType.AttackHit, EventTriggerType.Attack).ShouldTrigger(new(owner: dead), EventTriggerType.Attack));
    }
}
