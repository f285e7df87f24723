using KalnCore;

namespace KalnBattle.AI;

/// <summary>Counts the blades that strike when the caster dies, as if it had them.</summary>
public sealed class ForHonorPlaybook() : ComparablePlaybook<ForHonorAbility>(ActiveAbilityType.ForHonor, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var blades = AbilitiesDatabase.GetTriggered(TriggeredAbilityType.SpiritBlades).OfType<SpiritBladesAbility>().First();
        var bladesState = caster.GetAbilityState(TriggeredAbilityType.SpiritBlades) ?? new AbilityState(1);
        return
        [
            .. GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.DamageAmount(abilityState))),
            .. GenerateAttackPredictions(caster, casterPosition, target, blades.RandomAdjacentEnemies(DSL), DSL.Direct(blades.AttackDamage(bladesState))),
        ];
    }
}
