using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability from the position where it strengthens the most friends. The more friends that are, the more likely is its use.</summary>
public sealed class CrusadeOfWrathPlaybook() : Playbook<CrusadeOfWrathAbility>(ActiveAbilityType.CrusadeOfWrath)
{
    private static readonly Fix64 _utilityPerFriend = 1, _useProbabilityPerFriend = (Fix64)1 / 10;

    protected override Fix64 GetUseProbability(IEntity unit)
    {
        int most = 0;
        foreach (var tile in Query.GetCurrentAndMovableTilesOf(unit)) most = Math.Max(most, CountBuffed(unit, tile));
        return _useProbabilityPerFriend * most;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucket(casterPosition, caster, _utilityPerFriend * CountBuffed(caster, casterPosition.MainTile), _utilityPerFriend);

    private int CountBuffed(IEntity unit, IEntity? tile) => Ability.GetBuffTargets(DSL.Entity(unit), DSL.CasterTile)
        .SelectAllUnits(new AbilityEntities(caster: unit, owner: unit, casterTile: tile)).Count;
}
