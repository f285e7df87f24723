/*
 * Lowers the healing of enemies near the owner through a negative bonus, and answers a heal with
 * magical damage to the healer, both under one shared condition.
 */
namespace KalnBattle;

/// <summary>Enemies near the owner are healed by less, and their healer takes damage.</summary>
public sealed class NightbannerDamageHealerEffect() : BonusEffect(TriggeredAbilityType.Nightbanner)
{
    private AbilityTrigger HealsEnemyNearby => DSL.IsInRange(DSL.Target, DSL.Owner, Constant(Const.range)) & DSL.AreEnemies(DSL.Owner, DSL.Target);

    protected override EffectBonus? Healing => Plus(DSL.Negative(Variable(Var.hpReduction)), HealsEnemyNearby, by: DSL.Owner);

    /// <summary>
    /// Healing whose caster is the caster tile is still lowered, but brings no damage.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.UnitHealed) & !DSL.CasterIsCasterTile & HealsEnemyNearby;

    /// <summary>
    /// Whether the healer healed itself is noted before the attack on it.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.Inform(TagKey.HealIsSelfCasting, DSL.TriggerBoolNumber(DSL.CasterIsTarget))
        & DSL.AttackWithAbilityDamage(DSL.Owner, DSL.Caster, Variable(Var.dmg), EffectType, DamageType.Magical);
}
