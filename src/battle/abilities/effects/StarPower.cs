/*
 * Keeps its count of turns in the range stat: each apply or update adds extraRange, and the damage
 * bonus reads that sum back. Reverting resets the range part, and with it the count.
 */
namespace KalnBattle;

/// <summary>Gives extra range and damage, more for each turn that the owner has waited, until it uses an ability.</summary>
public sealed class StarPowerEffect() : BonusEffect(TriggeredAbilityType.StarPower, UnitEffectType.Positive)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeRange(target, effect, StatPart.Modification, Config.GetNumberConstant(Const.extraRange));

    /// <summary>
    /// Applying again is what makes the bonus grow, so this must not revert first.
    /// </summary>
    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => ChangeRange(target, effect, StatPart.ResetModification, 0);

    private void ChangeRange(IEntity target, IEntity effect, StatPart part, int amount) =>
        ChangeStat(target, effect, new(StatType.Range, part), amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    protected override EffectBonus? AttackDamage
    {
        get
        {
            // With an extraRange of 2 and three applications, the modification is 6, and 6 / 2
            // gives 3 times extraDmgPct.
            var turnsWaited = DSL.Divide(DSL.StatAmount(DSL.Owner, StatType.Range, StatPart.Modification, DSL.Effect), Constant(Const.extraRange));
            return PercentMore(DSL.Multiply(Constant(Const.extraDmgPct), turnsWaited), OwnerAttacks, by: DSL.Owner);
        }
    }

    /// <summary>
    /// The owner must be the actor, so abilities of other units leave the effect in place.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitAbility ? React(DSL.OwnerIsActor, DSL.RemoveEffect(DSL.Owner, EffectType.StarPower_Effect)) : null;
}
