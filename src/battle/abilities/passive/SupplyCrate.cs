/*
 * Rewards the unit that steps on the crate with extra attack, armor and health; SteppedOnAbility
 * supplies the base, and Condition shuts out actors that are Steppable themselves.
 */
namespace KalnBattle;

public sealed class SupplyCrateAbility : SteppedOnAbility
{
    protected override AbilityTrigger Condition => !DSL.HasTrait(DSL.Actor, UnitTrait.Steppable);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        IAmountFormula health = Variable(Var.hp, abilityState), armor = Variable(Var.armor, abilityState);
        // Health and armor each count twice: with hp at 20, the Health modifier is 20 and current
        // health also gains 20.
        return DSL.AddStaticStatModifierEffect(DSL.Actor, EffectType.SupplyCrate_ExtraDmg, StatType.Attack, Variable(Var.dmg, abilityState))
            & DSL.AddStaticStatModifierEffect(DSL.Actor, EffectType.SupplyCrate_ExtraArmor, StatType.Armor, armor)
            & DSL.AddStaticStatModifierEffect(DSL.Actor, EffectType.SupplyCrate_ExtraHp, StatType.Health, health)
            & DSL.ChangeStat(DSL.Actor, new(StatType.Health, StatPart.Current), ChangeStatMode.Add, health)
            & DSL.RestoreArmor(DSL.Actor, armor);
    }
}
