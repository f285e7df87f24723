/*
 * Chooses between the caster's single and sweeping attacks, and values the extra damage of the
 * latter. The first playbook treats the ability as a switch: it compares the wanted mode with the
 * effect that the caster has now. The second adds utility to regular attacks for the units beside
 * the target. Both get these units from GetSweepAdditionalTargets.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Switches to sweeping attacks when one would also hit units next to its target. The caster keeps to single attacks if only such an attack would kill.</summary>
public sealed class CorranditeGreatswordPlaybook() : Playbook<CorranditeGreatswordAbility>(ActiveAbilityType.CorranditeGreatsword)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // ShouldSweep goes through the attack positions itself, so the switch is evaluated only
        // where the caster stands now. An empty bucket means no action.
        if (casterPosition != caster.GetUnitPosition(State)) return new();
        bool inSweep = caster.HasEffect(State, EffectType.CorranditeGreatswordSweep, onlyActive: false);
        // The same action serves both directions: it is generated only when the wanted mode and
        // the present one differ, and then with the highest int as its utility.
        return ShouldSweep(caster) == inSweep ? new() : GenerateBucket(casterPosition, caster, int.MaxValue);
    }

    private bool ShouldSweep(IEntity caster)
    {
        bool canKill = false, canSweep = false;
        foreach (var (position, targets) in GetAllNormalAttackTargets(caster).TargetsByPosition)
        {
            foreach (var target in targets)
            {
                bool sweeps = Sweeps(position.MainTile!, target);
                canSweep |= sweeps;
                // A kill with a sweep settles the matter at once. A kill without one is only
                // noted, because a later position or target may still offer a sweep that kills.
                if (!WillNormalAttackKill(caster, target, position)) continue;
                if (sweeps) return true;
                canKill = true;
            }
        }
        // With no kill in reach, one possible sweep is enough. If only single attacks kill, or
        // nothing can be swept, a caster in sweep mode switches back.
        return canSweep && !canKill;

        bool Sweeps(IEntity tile, IEntity target) => CorranditeGreatswordAbility.GetSweepAdditionalTargets(DSL)
            .SelectUniqueUnits(new AbilityEntities(caster: caster, target: target, casterTile: tile)).Count > 0;
    }
}

/// <summary>Adds the damage that a sweeping attack deals to units next to the target.</summary>
public sealed class CorranditeGreatsword_NormalAttackAdditionalDamagePlaybook()
    : TriggeredAbilityPlaybook<CorranditeGreatsword_NormalAttackAdditionalDamageAbility>(
        TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsRegularAttack(utilityCase)) return Fix64.Zero;
        var context = new AbilityEntities(
            caster: utilityCase.Caster, target: utilityCase.Target, targetTiles: utilityCase.Target.GetTiles(State),
            casterTiles: utilityCase.CasterPosition.Tiles, currentAbilityOrEffect: utilityCase.AbilityType);
        // Damage and hits are averaged once for the whole attack; the prediction is then made for
        // each unit separately.
        int damage = CorranditeGreatswordAbility.GetAdditionalTargetsDamage(DSL, isPrediction: true).CalculateAverage(context);
        int hits = CorranditeGreatswordAbility.GetAdditionalTargetsHits(DSL).CalculateAverage(context);
        var profile = CorranditeGreatswordAbility.GetAdditionalTargetsDamageProfileType(AbilitiesDatabase.GetConfig(TriggeredAbilityType));
        var sum = Fix64.Zero;
        foreach (var unit in CorranditeGreatswordAbility.GetSweepAdditionalTargets(DSL).SelectUniqueUnits(context))
        {
            var prediction = Query.GetMultiHitAttackPrediction(
                utilityCase.Caster, unit, utilityCase.CasterPosition, utilityCase.AbilityType, damage, profile, hits);
            sum += CalculateUtilityFromDamageEvent(new ProbableDamageEvent(unit, prediction), utilityCase.Caster, utilityCase.CasterPosition);
        }
        return sum;
    }
}
