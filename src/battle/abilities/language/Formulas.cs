using KalnCore;

namespace KalnBattle;

/// <summary>Computes a whole number. The result is that of the step before.</summary>
public interface IAmountFormula
{
    /// <summary>Chance plays no part: minimum, maximum and average equal the value.</summary>
    bool IsSimple();

    int Calculate(in AbilityEntities entities = default, in OperationResult result = default);
    int CalculateMin(in AbilityEntities entities = default, in OperationResult result = default);
    int CalculateMax(in AbilityEntities entities = default, in OperationResult result = default);
    int CalculateAverage(in AbilityEntities entities = default, in OperationResult result = default);
}

public interface IStringFormula
{
    NullableRef<string> Calculate(in AbilityEntities entities);
}

/// <summary>Selects the state, and so the level, at which an ability or an effect counts.</summary>
public interface IAbilityStateSelector
{
    AbilityStateReference? Select(in AbilityEntities entities);
}

public interface IVectorFormula
{
    KalnVector? Calculate(in AbilityEntities entities);
}

public interface IDamageProfileSelector
{
    DamageProfileType? Select(in AbilityEntities entities);
}

public interface IAbilityTypeSelector
{
    AbilityOrEffect? Select(in AbilityEntities entities);

    /// <summary>None for a triggered ability or an effect.</summary>
    ActiveAbilityType? SelectActive(in AbilityEntities entities);
}
