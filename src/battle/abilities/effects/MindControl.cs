/*
 * One effect follows a taunt between two bonded units; the other two raise the damage that their
 * owner takes and lower the damage that it deals.
 */
namespace KalnBattle;

/// <summary>Marks a unit for as long as it taunts the bonded unit.</summary>
public sealed class MindControl_TaunterEffect : ABondEffect
{
    protected override int? Range => 1;

    /// <summary>
    /// Being taunted is not enough: the taunt must be bonded to the owner, so another unit's taunt
    /// leaves this inactive.
    /// </summary>
    protected override AbilityTrigger ActiveWhen
    {
        get
        {
            var taunt = DSL.EffectFromOwner(BondedEntity, EffectType.Taunted_OnlySpecificTargets);
            return DSL.HasEffect(BondedEntity, EffectType.Taunted_OnlySpecificTargets) & DSL.AreEqual(DSL.BondedEntityFromEffect(taunt), DSL.Owner);
        }
    }
}

public sealed class MindControl_IncomingDamageBonusEffect() : BonusEffect(ActiveAbilityType.MindControl, UnitEffectType.Negative)
{
    protected override EffectBonus? AttackDamage => PercentMore(Variable(Var.extraDmgPct), OwnerIsAttacked, by: DSL.Caster);
}

public sealed class MindControl_OutoingDamageReductionEffect() : BonusEffect(ActiveAbilityType.MindControl, UnitEffectType.Negative)
{
    /// <summary>
    /// Lowers by a fixed amount, not a percentage: dmgReduction 2 becomes a bonus of -2.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(DSL.Negative(Variable(Var.dmgReduction)), OwnerAttacks, by: DSL.Caster);
}
