using KalnCore;

namespace KalnBattle.AI;

/// <summary>Aims most of the time when the normal attack has no target, and sometimes otherwise.</summary>
public sealed class PrecisionShot_AimPlaybook() : Playbook<PrecisionShot_AimAbility>(ActiveAbilityType.PrecisionShot_Aim)
{
    private const int LowHealthPercentage = 61, ChanceWithTargets = 20, ChanceWithoutTargets = 80;

    public override bool ShouldEvaluate(IEntity unit)
    {
        // The bonus stays until the unit aims, because this method is called several times for each decision.
        if (unit.GetBaseUnitComponent()!.Bonus.Contains(UnitBonus.ForceAbilityOnFirstTurn)) return true;
        var targets = GetAllNormalAttackTargets(unit);
        if (targets.AllTargets.Count == 0) return Random.NextBool(ChanceWithoutTargets);
        return unit.GetStat(StatType.Health, StatPart.CurrentPct) >= LowHealthPercentage && !CanKill() && Random.NextBool(ChanceWithTargets);

        bool CanKill()
        {
            foreach (var (position, reached) in targets.TargetsByPosition)
                foreach (var target in reached)
                    if (Query.GetNormalAttackPrediction(unit, target, position).WillBeKill) return true;
            return false;
        }
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}

/// <summary>Shoots as soon as the caster has aimed.</summary>
public sealed class PrecisionShot_AttackPlaybook() : Playbook<PrecisionShot_AttackAbility>(ActiveAbilityType.PrecisionShot_Attack)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.HasEffect(State, EffectType.PrecisionShot_Aim, onlyActive: false);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}
