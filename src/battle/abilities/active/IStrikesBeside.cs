namespace KalnBattle;

/// <summary>Strikes its target, and with other hits whoever stands beside.</summary>
public interface IStrikesBeside
{
    IAmountFormula GetDamage(AbilityState abilityState);
    int GetHitsMain();
    int GetHitsAdjacent();
    ITargetsSelector GetAdjacentDamageTargetsUnits();
}
