
/*
 * Splits one cast into three prediction lists: damage, healing and ice tiles. Damage and healing
 * start from the same units in range, which UnitsToDamage and UnitsToHeal then divide.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage around the target, the healing of blue friends there, and the ice that the ability leaves.</summary>
public sealed class RainOfIcePlaybook() : ComparablePlaybook<RainOfIceAbility>(ActiveAbilityType.RainOfIce, UseWhen.Worthwhile)
{
    /// <summary>
    /// Two calls are joined because the amounts differ: the target takes Damage, the units picked
    /// around it take AdjacentDamage.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, Ability.Damage(abilityState)),
        .. GenerateAttackPredictions(
            caster, casterPosition, target, Ability.UnitsToDamage(Ability.UnitsInRange()), Ability.AdjacentDamage(abilityState)),
    ];

    /// <summary>
    /// The healing amount is AdjacentDamage, so a change to that value shifts both the harm and the
    /// healing around the target.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, Ability.UnitsToHeal(Ability.UnitsInRange()), Ability.AdjacentDamage(abilityState));

    /// <summary>
    /// The context holds nothing but the target's tiles, so IceTiles has to resolve from those
    /// alone.
    /// </summary>
    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        Ability.IceTiles().SelectTiles(new AbilityEntities(targetTiles: target.GetTiles(State)))
            .ConvertAll(static tile => new ProbableEffectEvent(tile, EffectType.Ice));
}
