/*
 * Runs one chain on the caster: a hit, the SpiritBlades trigger, the new stats, the Summon trait
 * and the removal of SpiritBlades. The order carries the meaning, as the hit belongs to the old
 * form and the rest builds the new one.
 */
namespace KalnBattle;

/// <summary>Strikes a last time as a living unit, and then turns the caster into a spirit with new stats.</summary>
public sealed class ForHonorAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Comes from the ability's own config for its level, so the caster's attack stat plays no
    /// part.
    /// </summary>
    public int DamageAmount(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var (health, armor) = (Variable(Var.summonHp, abilityState), Variable(Var.summonArmor, abilityState));
        // SpiritBlades is triggered by hand and must still be there at that point, so its removal
        // closes the chain. Maximum values are set before current ones, so that current never
        // exceeds maximum when the new values are higher.
        return Hit(DSL.Target, DSL.Direct(DamageAmount(abilityState)))
            & DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.SpiritBlades, DSL.Caster, DSL.Caster, DSL.None(), DSL.CasterTile)
            & Set(StatType.Health, StatPart.Maximum, health) & Set(StatType.Health, StatPart.Current, health)
            & Set(StatType.Armor, StatPart.Maximum, armor) & Set(StatType.Armor, StatPart.Current, armor)
            & Set(StatType.Attack, StatPart.Current, Variable(Var.summonDmg, abilityState))
            & Set(StatType.DamageType, StatPart.Current, DSL.Direct((int)DamageType.Magical))
            & DSL.AddTrait(DSL.Caster, UnitTrait.Summon, isTemporary: false)
            & DSL.RemoveTriggeredAbility(DSL.Caster, TriggeredAbilityType.SpiritBlades);

        // Sets instead of adding: a caster at 12 health with a summonHp of 40 ends at 40, not 52.
        AbilityBehaviour Set(StatType type, StatPart part, IAmountFormula amount) =>
            DSL.ChangeStat(DSL.Caster, new(type, part), ChangeStatMode.Set, amount);
    }
}
