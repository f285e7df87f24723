/*
 * Values an attack and a heal that both depend on the ice tiles in range. The damage goes into the
 * predictions, and the heal into the custom utility as a percentage of the caster's maximum
 * health.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers positions near many ice tiles, which increase the damage and heal the caster.</summary>
public sealed class IceAssemblyPlaybook() : ComparablePlaybook<IceAssemblyAbility>(ActiveAbilityType.IceAssembly, UseWhen.Worthwhile)
{
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int healed = Ability.HealthAmount(abilityState, DSL.Count(Ability.IceTilesInRange()))
            .CalculateAverage(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile));
        // The cast to int drops the fraction: 25 healed of 120 gives 20. Without the cast to
        // Fix64, integer division would give 0 for a heal below the maximum.
        return (int)((Fix64)healed / caster.GetStat(StatType.Health, StatPart.Maximum) * 100);
    }

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateAttackPredictions(
        caster, casterPosition, target, DSL.Target, Ability.AttackAmount(abilityState, DSL.Count(Ability.IceTilesInRange()), random: false));
}
