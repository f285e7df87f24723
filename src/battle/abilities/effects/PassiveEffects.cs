namespace KalnBattle;

// Effects that single passive abilities give their owners.

/// <summary>Attacks get more damage from this machine, above all against machines and marked targets.</summary>
public sealed class CyclicPulseBlaster_AdditionalHitsEffect() : BonusEffect(TriggeredAbilityType.CyclicPulseBlaster)
{
    protected override EffectAdditionalHits? AddedHits
    {
        get
        {
            var isVulnerable = DSL.HasEffect(DSL.Target, EffectType.Lumivex, onlyActive: true) | TargetHas(UnitTrait.Mechanical);
            IAmountFormula min = Variable(Var.minDmg), max = Variable(Var.maxDmg), extra = Variable(Var.extraDmg);
            IAmountFormula higherMin = DSL.Sum(min, extra), higherMax = DSL.Sum(max, extra);
            return EffectAdditionalHits.Create(
                OwnerAttacks, DSL.If(isVulnerable, DSL.RandomAmount(higherMin, higherMax), DSL.RandomAmount(min, max)),
                Config.GetDamageProfile() ?? DamageProfileType.None, Constant(Const.nrOfHits),
                predictionDamageFormula: DSL.If(isVulnerable, higherMin, min));
        }
    }
}

/// <summary>Cuts through armour in melee, and leaves it weaker.</summary>
public sealed class KanOpenerEffect() : BonusEffect(TriggeredAbilityType.KanOpener)
{
    private AbilityTrigger Cuts => OwnerAttacksInMelee & !DSL.OwnerIsTarget;

    /// <summary>Without an amount: it is there for the armour that is ignored.</summary>
    protected override EffectBonus? AttackDamage => new EffectBonus { Trigger = Cuts };

    protected override IAmountFormula IgnoredArmor => Variable(Var.armorIgnored);
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & Cuts;

    // Once, however often it strikes.
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddOrUpdateStaticStatModifierEffect(
            DSL.Target, EffectType.KanOpener_ReduceArmor, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction)));
}

/// <summary>As long as the owner stands still with no enemy upon it.</summary>
public sealed class InescapableAccuracyEffect() : StaticStatModifierEffect(TriggeredAbilityType.InescapableAccuracy)
{
    protected override AbilityTrigger ActiveWhen => TakesAim(DSL);

    internal static AbilityTrigger TakesAim(DSLFactory dsl) =>
        !dsl.HasFlag(dsl.Owner, UnitFlag.Moved) & dsl.AmountIsZero(dsl.AdjacentEnemies(dsl.Owner, unique: true));
}

/// <summary>Then nothing takes hits away from its shots.</summary>
public sealed class InescapableAccuracy_OverridHitsEffect() : BonusEffect(TriggeredAbilityType.InescapableAccuracy)
{
    protected override AbilityTrigger ActiveWhen => InescapableAccuracyEffect.TakesAim(DSL);

    protected override EffectBonus? AttackHits
    {
        get
        {
            var abilityHits = RenskethAbility.GetHitFormula(
                DSL, DSL.ConfigConst(ActiveAbilityType.Rensketh, Const.nrOfHits), DSL.ConfigConst(ActiveAbilityType.Rensketh, Const.extraHit));
            return EffectBonus.ForOverride(
                OwnerAttacksFromAfar,
                DSL.ConditionalAmount(DSL.TriggeringAbilityIs(ActiveAbilityType.Rensketh), abilityHits, DSL.RangedWeaponHits(DSL.Caster)), null, null);
        }
    }
}

/// <summary>The owner is hard to hit from afar, above all in dry bushes.</summary>
public sealed class Camouflage_HitReductionEffect() : BonusEffect(TriggeredAbilityType.Brem_Camouflage)
{
    protected override EffectBonus? AttackHits
    {
        get
        {
            var inBushes = DSL.AmountIsGreaterThanZero(DSL.TilesWithTriggeredAbility(DSL.Tiles(DSL.Target), TriggeredAbilityType.DryBushFireSpread));
            var fromFarAway = DSL.AmountIsGreater(DSL.AverageDistance(DSL.Caster, DSL.Target), DSL.Two);
            return FewerHits(
                DSL.ConditionalAmount(
                    inBushes, Constant(Const.hitsReduction_3),
                    DSL.ConditionalAmount(fromFarAway, Constant(Const.hitsReduction_2), Constant(Const.hitsReduction))),
                when: OwnerIsAttacked & DSL.IsRangedAttack(), by: DSL.Owner);
        }
    }
}

/// <summary>Against marked targets.</summary>
public sealed class NetworkedTargeting_DmgBonusEffect() : BonusEffect(TriggeredAbilityType.NetworkedTargeting)
{
    protected override EffectBonus? AttackDamage => EffectBonus.ForPercentIncrease(
        OwnerAttacks & (DSL.IsRangedAttack() | DSL.CurrentAbilityIs(EffectType.CyclicPulseBlaster_AdditionalHits)) & DSL.HasEffect(DSL.Target, EffectType.Lumivex),
        Constant(Const.extraDmgPct), null, null);
}

/// <summary>Protects the owner and friends of its faction beside it from thessiks.</summary>
public sealed class SorvaniteBeacons_dmgReductionsEffect() : BonusEffect(TriggeredAbilityType.SorvaniteBeacons)
{
    protected override TargetsSelector Targets => DSL.Owner + DSL.UnitsFromFaction(AdjacentFriends, UnitFaction.Skorrani);

    protected override EffectBonus? AttackDamage => EffectBonus.ForPercentDecrease(
        OwnerIsAttacked & DSL.HasTrait(DSL.Caster, UnitTrait.Thessik), Constant(Const.dmgPctReduction), null, null);
}

/// <summary>Charges against the owner hit less often.</summary>
public sealed class ObeisanceGenerators_HitReductionEffect() : BonusEffect(TriggeredAbilityType.ObeisanceGenerators)
{
    protected override EffectBonus? AttackHits => FewerHits(
        DSL.ConditionalAmount(DSL.HasTrait(DSL.Caster, UnitTrait.Summon), Constant(Const.hitsReduction_2), Constant(Const.hitsReduction)),
        when: OwnerIsAttacked & DSL.IsCharging(DSL.Caster, DSL.Owner) & DSL.IsMeleeAttack(), by: DSL.Effect);
}
