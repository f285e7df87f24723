using KalnCore;

namespace KalnBattle;

/// <summary>Calculates a whole number. The parameter result is that of the previous behaviour.</summary>
public interface IAmountFormula
{
    /// <summary>Whether the amount does not depend on chance, so that minimum, maximum and average are the same.</summary>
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

/// <summary>Selects the state, with the level, for an ability or an effect.</summary>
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

    /// <summary>Null for a triggered ability or an effect.</summary>
    ActiveAbilityType? SelectActive(in AbilityEntities entities);
}
