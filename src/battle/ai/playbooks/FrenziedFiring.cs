using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when it reaches four enemies, or any enemy when fewer than three are left.</summary>
public sealed class FrenziedFiringPlaybook() : Playbook<FrenziedFiringAbility>(ActiveAbilityType.FrenziedFiring)
{
    private static readonly Fix64 _minUtility = 4;
    private const int FewEnemies = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits().Count;
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        return targets.Count == 0
            ? new()
            : GenerateBucket(casterPosition, targets[0], targets.Count, enemies < FewEnemies ? (Fix64)int.MinValue : _minUtility);
    }
}
