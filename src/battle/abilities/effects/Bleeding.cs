/*
 * Turns the owner's own turn start into physical damage, with the owner as both source and target
 * of the attack.
 */
namespace KalnBattle;

/// <summary>The owner loses health at the start of each of its turns.</summary>
public sealed class BleedingEffect() : BaseEffect(TriggeredAbilityType.BleedingDamage, UnitEffectType.Negative)
{
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsTurnOf(DSL.Owner);

    /// <summary>
    /// The percentage is taken from initial health, so damage doesn't shrink as health falls: 200
    /// initial health at 5% loses 10 each time.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Owner, DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial), Constant(Const.hpPct)), EffectType,
            DamageType.Physical);
}
