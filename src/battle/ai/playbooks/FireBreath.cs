
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target and the units next to it, and the fire on the target's tile.</summary>
public sealed class FireBreathPlaybook() : ComparablePlaybook<FireBreathAbility>(ActiveAbilityType.FireBreath, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var (targets, damage) = Ability.TargetAndDamage(abilityState);
        var (others, othersDamage) = Ability.AdjacentTargetsAndDamage(abilityState);
        return
        [
            .. GenerateAttackPredictions(caster, casterPosition, target, targets, damage),
            .. GenerateAttackPredictions(caster, casterPosition, target, others, othersDamage),
        ];
    }

    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        [new(target.GetMainTile(State)!, EffectType.Fire)];
}
