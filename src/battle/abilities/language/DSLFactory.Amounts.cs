namespace KalnBattle;

// Words for amounts, and their neighbours.
public partial class DSLFactory
{
    // Constants, and numbers of the event
    public IAmountFormula Direct(int amount) => new DirectAmount(amount);
    public IAmountFormula Get(int amount) => new DirectAmount(amount);
    public MutableAmountFormula GetMutable(int amount) => new(amount);
    public IAmountFormula HealthDamageFromEvent() => new HealthDamageFromEvent();
    public IAmountFormula EntityId(ITargetsSelector entity) => new EntityIdAmount(entity);

    /// <summary>1 when the condition holds, else 0.</summary>
    public IAmountFormula TriggerBoolNumber(IAbilityTrigger trigger) => new TriggerBoolAmount(trigger);

    /// <summary>Neither amount learns what the step before did; <see cref="ConditionalAmount(IAbilityTrigger, IAmountFormula)"/> tells them.</summary>
    public IAmountFormula If(IAbilityTrigger trigger, IAmountFormula ifAmount, IAmountFormula elseAmount) => new IfAmount(trigger, ifAmount, elseAmount);

    public IAmountFormula MovementSteps() => new MovementStepFormula();
    public IAmountFormula CurrentHitIndex() => new CurrentHitIndexFormula();
    public IAmountFormula CurrentDamage() => new CurrentDamageFormula();
    public IAmountFormula FirstHitDamageInCurrentAttack() => new FirstHitDamageInCurrentAttackFormula();
    public IAmountFormula Count(ITargetsSelector selector) => new CountFormula(selector);
    public IAmountFormula Cache(IAmountFormula amount) => new CacheAmount(amount);
    public LimitedAmount LimitedAmount(IAmountFormula limitedAmount, IAmountFormula amountToGiveAway) => new(limitedAmount, amountToGiveAway);
    public IStringFormula Get(string s) => new DirectStringFormula(s);

    // Arithmetic
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b) => new SumAmount(a, b);
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b, IAmountFormula c) => new SumAmount(a, b, c, null, null);
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b, IAmountFormula c, IAmountFormula d) => new SumAmount(a, b, c, d, null);
    public IAmountFormula Sum(IAmountFormula a, IAmountFormula b, IAmountFormula c, IAmountFormula d, IAmountFormula e) => new SumAmount(a, b, c, d, e);
    public IAmountFormula Subtract(IAmountFormula a, IAmountFormula b) => Sum(a, Multiply(b, MinusOne));
    public IAmountFormula Difference(IAmountFormula a, IAmountFormula b) => Subtract(a, b);
    public IAmountFormula Negative(IAmountFormula a) => Multiply(a, MinusOne);
    public IAmountFormula Multiply(IAmountFormula a, IAmountFormula b) => new MultiplyAmount(a, b);
    public IAmountFormula Double(IAmountFormula a) => new MultiplyAmount(a, Direct(2));

    public IAmountFormula Divide(IAmountFormula a, IAmountFormula b, RoundingRule roundingRule = RoundingRule.Default) => new DivideAmount(a, b, roundingRule);
    public IAmountFormula Half(IAmountFormula a, RoundingRule roundingRule = RoundingRule.Default) => new DivideAmount(a, Direct(2), roundingRule);
    public IAmountFormula Average(int a, int b) => Average(Direct(a), Direct(b));
    public IAmountFormula Average(IAmountFormula a, IAmountFormula b) => Half(Sum(a, b));
    public IAmountFormula Max(IAmountFormula a, IAmountFormula b) => new MaxAmount(a, b);
    public IAmountFormula Min(IAmountFormula a, IAmountFormula b) => new MinAmount(a, b);

    /// <summary>The dividend as a percentage of the divisor.</summary>
    public IAmountFormula Percent(IAmountFormula dividend, IAmountFormula divisor, RoundingRule roundingRule = RoundingRule.Default) =>
        new PercentFormula(dividend, divisor, roundingRule);

    public IAmountFormula PercentageOf(IAmountFormula amount, int percentage, RoundingRule roundingRule = RoundingRule.Default) =>
        PercentageOf(amount, Direct(percentage), roundingRule);

    public IAmountFormula PercentageOf(IAmountFormula amount, IAmountFormula percentage, RoundingRule roundingRule = RoundingRule.Default) =>
        new PercentageOf(amount, percentage, roundingRule);

    public IAmountFormula IncreasedAmount(IAmountFormula fullAmount, IAmountFormula increasePct, RoundingRule roundingRule = RoundingRule.Default) =>
        If(!AmountIsEqualOrGreater(increasePct, One), fullAmount, PercentageOf(fullAmount, Sum(OneHundred, increasePct), roundingRule));

    /// <summary>May fall below 0.</summary>
    public IAmountFormula ReducedAmount(IAmountFormula fullAmount, IAmountFormula reductionPct, RoundingRule roundingRule = RoundingRule.Default) =>
        PercentageOf(fullAmount, Sum(OneHundred, Multiply(reductionPct, MinusOne)), roundingRule);

    public IAmountFormula MultiplyPercentageRecursively(IAmountFormula value, IAmountFormula percentage, IAmountFormula times) =>
        new MultiplyPercentageRecursively(value, percentage, times);

    public IAmountFormula ConditionalAmount(IAbilityTrigger abilityTrigger, IAmountFormula formulaTrue) =>
        ConditionalAmount(abilityTrigger, formulaTrue, Zero);

    public IAmountFormula ConditionalAmount(IAbilityTrigger abilityTrigger, IAmountFormula formulaTrue, IAmountFormula formulaFalse) =>
        new ConditionalAmount(abilityTrigger, formulaTrue, formulaFalse);

    public IAmountFormula ConditionalAmount(IAbilityTrigger abilityTrigger, int amountTrue, int amountFalse) =>
        ConditionalAmount(abilityTrigger, Direct(amountTrue), Direct(amountFalse));

    public IAmountFormula RandomAmount(int min, int max) => RandomAmount(Direct(min), Direct(max));
    public IAmountFormula RandomAmount(IAmountFormula min, IAmountFormula max) => new RandomAmount(min, max, _random);

    public IAmountFormula RandomAmountThatDivides(IAmountFormula min, IAmountFormula max, IAmountFormula total) =>
        new RandomAmountThatDividesFormula(min, max, total, _random);

    // Their neighbours
    public AbilityTrigger AmountIsZero(IAmountFormula amount) => !AmountIsEqualOrGreater(amount, One);
    public AbilityTrigger AmountIsGreaterThanZero(IAmountFormula amount) => AmountIsGreater(amount, Zero);
    public IAbilityTypeSelector Direct(AbilityOrEffect abilityOrEffect) => new DirectAbilitySelector(abilityOrEffect);

    public ITriggeredAbility Triggered(IAbilityTrigger trigger, IAbilityBehaviour behaviour) =>
        new Language.TriggeredAbility(trigger, behaviour, null, this, _state, _battleQuery, _operationProcessor, _effectsDatabase);
}
