/*
 * Turns the owner's death into a blast whose strength is a share of its maximum health. The
 * trigger fires just before the death, overkill included, and AllowForDeadOwner lets the ability
 * run for an owner in that state.
 */
namespace KalnBattle;

/// <summary>Damages all adjacent units when the owner dies, except those of one faction.</summary>
public sealed class PutridExplosion_Ability : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Friends of the owner are hit too, because the configured faction is the sole group
        // subtracted from the neighbours.
        var units = DSL.AdjacentUnits(DSL.Owner, unique: false);
        // Any lets the health of a dying owner be read. A maximum of 80 with extraDmgPct at 25
        // gives 20 damage.
        var health = DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any);
        return DSL.AttackWithAbilityDamage(
            DSL.Owner, units - DSL.UnitsFromFaction(units, Config.GetStringConstant(Const.factionId)),
            DSL.PercentageOf(health, Constant(Const.extraDmgPct)), DamageProfileType.DirectDamage, hits: 1, AbilityType);
    }
}
