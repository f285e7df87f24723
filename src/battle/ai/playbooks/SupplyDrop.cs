/*
 * Rules the ability out or leaves it to chance in ShouldEvaluate; EvaluateInternal then scores
 * tiles by average distances.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses a target tile near friends and far from enemies.</summary>
public sealed class SupplyDropPlaybook() : Playbook<SupplyDropAbility>(ActiveAbilityType.SupplyDrop)
{
    public override bool ShouldEvaluate(IEntity unit)
    {
        if (DSL.Enemies(DSL.Entity(unit), DSL.AllAliveUnits()).Count() < 2 && EnemyMightBeKilledWithNormalAttack(unit)) return false;
        int crates = Ability.GetAmountToAdditionallySpawn().Calculate(new AbilityEntities(caster: unit, owner: unit)) + 1;
        // Two additional crates make 3, so with two attack targets the chance is 3 / (1 + 3 + 2) =
        // 1/2. The cast comes first to avoid integer division.
        return Random.NextBool((Fix64)crates / (1 + crates + GetAllNormalAttackTargets(unit).AllTargets.Count));
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits();
        var friends = DSL.Friends(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits();
        // Distance to friends counts double: enemies at 6 and friends at 2 give 6 - 4 = 2, enemies
        // at 8 and friends at 4 give 0.
        return ScoreTargets(caster, casterPosition, context => GetAverageDistance(context.Target, enemies) - 2 * GetAverageDistance(context.Target, friends));
    }
}
