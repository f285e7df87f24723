using KalnCore;

namespace KalnBattle;

/// <summary>Base of all amounts. New ones derive from <see cref="ASimpleAmountFormula"/> or <see cref="AComplexAmountFormula"/>.</summary>
public abstract class AAmountFormula : IAmountFormula
{
    public abstract bool IsSimple();
    public abstract int Calculate(in AbilityEntities entities = default, in OperationResult result = default);
    public abstract int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default);
    public abstract int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default);

    /// <summary>The middle between minimum and maximum, rounded toward zero.</summary>
    public int CalculateAverage(in AbilityEntities entities = default, in OperationResult result = default) =>
        IsSimple() ? Calculate(entities, result) : (CalculateMin(entities, result) + CalculateMax(entities, result)) / 2;

    public static int GetAmountRounded(Fix64 result, RoundingRule rule) => (int)(rule switch
    {
        RoundingRule.Ceil => Fix64.Ceiling(result),
        RoundingRule.Floor => Fix64.Floor(result),
        _ => Fix64.Round(result),
    });
}

/// <summary>Base of amounts that do not depend on chance.</summary>
public abstract class ASimpleAmountFormula : AAmountFormula
{
    public sealed override bool IsSimple() => true;
    public sealed override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) => Calculate(entities, result);
    public sealed override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) => Calculate(entities, result);
}

/// <summary>Base of amounts that lie in a range.</summary>
public abstract class AComplexAmountFormula : AAmountFormula
{
    public sealed override bool IsSimple() => false;
}

public sealed class DirectAmount(int amount) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => amount;
}

public sealed class MutableAmountFormula(int amount) : ASimpleAmountFormula
{
    private int _amount = amount;

    public void Set(int amount) => _amount = amount;

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => _amount;
}

/// <summary>1 when the condition is met, else 0.</summary>
public sealed class TriggerBoolAmount(IAbilityTrigger trigger) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        trigger.ShouldTrigger(entities, EventTriggerType.Custom) ? 1 : 0;
}

/// <summary>The id of the first entity; 0 when there is none.</summary>
public sealed class EntityIdAmount(ITargetsSelector entity) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        (int)(entity.SelectFirst(entities)?.Id ?? EntityId.NO_ENTITY);
}

/// <summary>The damage that the previous behaviour dealt.</summary>
public sealed class ResultDamage : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => result.TotalDamage;
}

/// <summary>The amount that the previous behaviour healed.</summary>
public sealed class ResultHeal : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => result.TotalHeal;
}

public sealed class HealthDamageFromEvent : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => entities.HealthDamage ?? 0;
}

public sealed class MovementStepFormula : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => entities.MovementSteps ?? 0;
}

/// <summary>One of two amounts, depending on a condition. They do not get the result of the previous behaviour.</summary>
public sealed class IfAmount(IAbilityTrigger abilityTrigger, IAmountFormula ifAmount, IAmountFormula elseAmount) : AComplexAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) => Choose(entities).Calculate(entities);
    public override int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default) => Choose(entities).CalculateMin(entities);
    public override int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default) => Choose(entities).CalculateMax(entities);

    private IAmountFormula Choose(in AbilityEntities entities) => abilityTrigger.ShouldTrigger(entities, EventTriggerType.Custom) ? ifAmount : elseAmount;
}
