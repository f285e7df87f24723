/*
 * Changes how many hits an attack by the owner, or one against it, makes. Most classes override
 * AttackHits with a bonus and the condition under which it counts. ConfiguredHitsEffect overrides
 * AddedHits instead, which describes separate hits with a damage range and profile of their own,
 * and its subclasses supply only the source ability. No class here keeps state: each property
 * builds a formula from conditions and configured values.
 */
namespace KalnBattle;

// Effects that give attacks more or fewer hits.

/// <summary>Regular attacks on the owner hit less often, but at least once.</summary>
public sealed class ShroudPsalmEffect() : BonusEffect(ActiveAbilityType.ShroudPsalm)
{
    /// <summary>
    /// The constant is negated and added, with DSL.One as the lower limit. With hitsReduction 2, an
    /// attack of 5 hits makes 3, while one of 2 hits makes 1 and not 0.
    /// </summary>
    protected override EffectBonus? AttackHits =>
        EffectBonus.ForAdditionWithMinimum(OwnerIsAttacked & IsNormalAttack, DSL.Negative(Constant(Const.hitsReduction)), DSL.One, null, null);
}

/// <summary>From afar, at those whom the hive has surrounded.</summary>
public sealed class SynapticInsight_ExtraHitsEffect() : BonusEffect(TriggeredAbilityType.SynapticInsight)
{
    protected override EffectBonus? AttackHits
    {
        get
        {
            var friends = DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), UnitFaction.Vharrids);
            // The ranged attack is required in both cases; after that, one Vharrids friend next to
            // the target or the target being in synapse range is enough. The inner parentheses
            // matter: & binds tighter than |, so without them the synapse case would count in
            // melee too.
            return EffectBonus.ForAddition(
                OwnerAttacksFromAfar
                & (DSL.Any(friends, DSL.IsAdjacent(DSL.Target, DSL.ActiveTarget)) | DSL.IsInTeamSynapseRange(DSL.Target, DSL.Owner)),
                Constant(Const.extraHit), null, null);
        }
    }
}

public sealed class UnstoppableFerocityOwnerEffect() : BonusEffect(TriggeredAbilityType.UnstoppableFerocity)
{
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), when: OwnerAttacks & IsCharging, by: DSL.Owner);
}

public sealed class UnstoppableFerocity_ExtraHitEffect() : BonusEffect(TriggeredAbilityType.UnstoppableFerocity)
{
    /// <summary>
    /// The bonus is DSL.One and not Const.extraHit as in the neighbouring effects, so that constant
    /// has no influence here.
    /// </summary>
    protected override EffectBonus? AttackHits => EffectBonus.ForAddition(TargetHas(UnitTrait.Thessik) & OwnerAttacks, DSL.One, DSL.Owner, null);
}

public sealed class CrackwispField_ExtraHitEffect() : BonusEffect(TriggeredAbilityType.CrackwispField)
{
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), when: OwnerAttacks & IsNormalAttack, by: DSL.Owner);
}

public sealed class Hurrok_ExtraHitsEffect() : BonusEffect(ActiveAbilityType.Hurrok)
{
    protected override EffectBonus? AttackHits => EffectBonus.ForAddition(IsNormalAttack & OwnerAttacksInMelee, Constant(Const.extraHit), DSL.Effect, null);
}

/// <summary>Configured hits, with their own damage, in every attack of the owner.</summary>
public abstract class ConfiguredHitsEffect(AbilityOrEffect sourceAbility) : BonusEffect(sourceAbility)
{
    /// <summary>
    /// Real damage is random between the two variables, so the prediction uses their average: 10
    /// and 20 are shown as 15. Without a configured damage profile the hits count as None.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => EffectAdditionalHits.Create(
        OwnerAttacks, DSL.RandomAmount(Variable(Var.minDmg), Variable(Var.maxDmg)), Config.GetDamageProfile() ?? DamageProfileType.None,
        Constant(Const.nrOfHits), predictionDamageFormula: DSL.Average(Variable(Var.minDmg), Variable(Var.maxDmg)));
}

public sealed class SorcerousFacade_AdditionalHitsEffect() : ConfiguredHitsEffect(ActiveAbilityType.SorcerousFacade);

public sealed class DovozHound_AdditionalHitsEffect() : ConfiguredHitsEffect(TriggeredAbilityType.DovozHound);
