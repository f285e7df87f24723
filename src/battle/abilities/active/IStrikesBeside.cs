namespace KalnBattle;

/// <summary>An ability that strikes its target, and units next to it with another number of hits.</summary>
public interface IStrikesBeside
{
    IAmountFormula GetDamage(AbilityState abilityState);
    int GetHitsMain();
    int GetHitsAdjacent();
    ITargetsSelector GetAdjacentDamageTargetsUnits();
}
