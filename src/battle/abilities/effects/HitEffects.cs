namespace KalnBattle;

// Attacks have more hits, or fewer, or hits of another kind on top.

/// <summary>For weapons of a long range at close quarters.</summary>
public sealed class Pokka_ExtraHitsEffect() : BonusEffect(TriggeredAbilityType.Pokka)
{
    public const int WEAPON_MIN_RANGE = 3;
    public const int TARGET_RANGE = 2;

    protected override EffectBonus? AttackHits => Plus(
        Constant(Const.extraHit),
        DSL.OwnerIsActor & IsNormalAttack & DSL.IsRangedAttack() & DSL.AmountIsEqualOrGreater(DSL.AttackWeaponRange(), DSL.Direct(WEAPON_MIN_RANGE)) &
            DSL.AmountIsEqual(DSL.MinDistance(DSL.Caster, DSL.Target), DSL.Direct(TARGET_RANGE)),
        by: DSL.Owner);
}

/// <summary>Units beside a big target are hard to shoot at.</summary>
public sealed class BigTargetAdjacentEffect() : BonusEffect(TriggeredAbilityType.BigTarget)
{
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMove;
    protected override TargetsSelector Targets => AdjacentFriends;
    protected override EffectBonus? AttackHits => FewerHits(DSL.One, OwnerIsAttacked & DSL.IsRangedAttack(), by: DSL.Owner);
}

public sealed class DaGreatHurrok_ExtraHitsEffect() : BonusEffect(ActiveAbilityType.DaGreatHurrok)
{
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), OwnerAttacksInMelee, by: DSL.Effect) with { AbilityOrEffect = null };
}

/// <summary>With luck, which grows with the turns of whoever is behind the effect, or of its master.</summary>
/// <param name="isDrone">A drone helps those whom its master does not.</param>
public sealed class DefenderOfTheCommonWeal_ExtraHitsEffect(bool isDrone) : BonusEffect(TriggeredAbilityType.DefenderOfTheCommonWeal)
{
    public override int Priority => isDrone ? 0 : 100;

    protected override TargetsSelector Targets => DSL.UnitsFromFaction(
        DefenderOfTheCommonWealAbility.GetBaseBuffTargetSelector(DSL, isDrone, EffectType.DefenderOfTheCommonWeal_ExtraHits), UnitFaction.Vuo);

    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), OwnerAttacksFromAfar & DSL.Maybe(GetCurrentExtraHitChance(DSL.Effect)));

    private IAmountFormula GetCurrentExtraHitChance(TargetsSelector effect) =>
        DSL.Min(DSL.OneHundred, DSL.Multiply(Constant(Const.chance), DSL.UnitTurnsStarted(GetTurnsUnitSelector(effect))));

    private TargetsSelector GetTurnsUnitSelector(TargetsSelector effect) =>
        DefenderOfTheCommonWealAbility.GetTurnsUnitSelector(DSL, DSL.EffectSource(effect));
}

public sealed class Diminutive_HitReductionEffect() : BonusEffect(TriggeredAbilityType.Diminutive)
{
    protected override EffectBonus? AttackHits => FewerHits(Constant(Const.hitsReduction), OwnerIsAttacked, by: DSL.Owner);
}

public sealed class FightingRetreat_HitReductionEffect() : BonusEffect(ActiveAbilityType.FightingRetreat)
{
    protected override EffectBonus? AttackHits => FewerHits(Constant(Const.hitsReduction), OwnerAttacks, by: DSL.Effect);
}

/// <summary>The traitors under it strike twice when they are called to.</summary>
public sealed class FirstAmongTraitors_ExtraHitEffect() : BaseEffect(TriggeredAbilityType.FirstAmongTraitors)
{
    protected override TargetsSelector Targets =>
        DSL.UnitsWithTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), UnitTrait.DeathToTheFalseSovereign);
}

/// <summary>For each friend of certain kinds around the shooter.</summary>
public sealed class HailOfLivingAmmunitionExtraHitsEffect() : BonusEffect(TriggeredAbilityType.HailOfLivingAmmunition)
{
    protected override EffectBonus? AttackHits => Plus(
        DSL.Multiply(Constant(Const.extraHit), DSL.Count(ListedUnits(AdjacentFriends))), DSL.OwnerIsActor & DSL.IsRangedAttack(), by: DSL.Owner);
}

/// <summary>For each other friend of certain kinds around the target.</summary>
public sealed class HungeringSwarmExtraHitsEffect() : BonusEffect(TriggeredAbilityType.HungeringSwarm)
{
    protected override EffectBonus? AttackHits => Plus(
        DSL.Multiply(Constant(Const.extraHit), DSL.Count(ListedUnits(DSL.Friends(DSL.Owner, DSL.AdjacentUnits(DSL.Target, unique: true)) - DSL.Caster))),
        DSL.OwnerIsActor & DSL.IsMeleeAttack(), by: DSL.Owner);
}

/// <summary>
/// In the turn of its owner, on enemies beside friends who have used an ability in it. They suffer more from all friends of whoever is
/// behind the effect.
/// </summary>
public abstract class ALegendaryCommander_BaseEffect() : BonusEffect(TriggeredAbilityType.LegendaryCommander)
{
    protected override AbilityTrigger ActiveWhen => DSL.IsOwnersTurn();

    protected override TargetsSelector Targets => DSL.Enemies(
        DSL.Owner,
        DSL.AdjacentUnits(
            DSL.Filter(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), DSL.HasUsedActiveAbilityThisTurn(DSL.ActiveTarget)), unique: true));

    protected AbilityTrigger FriendAttacksOwner => OwnerIsAttacked & DSL.AreFriends(DSL.Caster, SourceUnit);
}

public sealed class LegendaryCommander_ExtraDamageEffect : ALegendaryCommander_BaseEffect
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), FriendAttacksOwner) with { AbilityOrEffect = null };
}

/// <summary>Only beside the commander, and for each attacker once against each enemy.</summary>
public sealed class LegendaryCommander_ExtraHitsEffect : ALegendaryCommander_BaseEffect
{
    protected override TargetsSelector Targets => base.Targets & DSL.AdjacentUnits(DSL.Owner, unique: true);
    protected override EffectBonus? AttackHits => Plus(Variable(Var.nrOfHits), IsValidAttack & !IsCasterMarked, by: DSL.Owner);

    private AbilityTrigger IsValidAttack =>
        FriendAttacksOwner & !IsNormalAttack &
        !(DSL.CurrentAbilityIs(TriggeredAbilityType.DeathToTheFalseSovereign) & DSL.TriggeringAbilityIsNormalAttack());

    // The commander remembers for each enemy who has attacked it.
    private AbilityTrigger IsCasterMarked =>
        DSL.IsInPersistentDataList(TriggeredAbilityType.LegendaryCommander, SourceUnit, DSL.EntityId(DSL.Owner), DSL.EntityId(DSL.Caster));

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & IsValidAttack;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetMarkCasterBehaviour();

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        ExecuteBehaviour(GetClearAllMarkedAttackersBehaviour(), owner, target, effect);

    private AbilityBehaviour GetMarkCasterBehaviour() =>
        DSL.AddToPersistentDataList(TriggeredAbilityType.LegendaryCommander, SourceUnit, DSL.EntityId(DSL.Owner), DSL.EntityId(DSL.Caster));

    private AbilityBehaviour GetClearAllMarkedAttackersBehaviour() =>
        DSL.ClearPersistentData(TriggeredAbilityType.LegendaryCommander, SourceUnit, DSL.EntityId(DSL.Target));
}

public sealed class ParryEffect() : BonusEffect(TriggeredAbilityType.Parry)
{
    protected override EffectBonus? AttackHits => FewerHits(Constant(Const.hitsReduction), OwnerIsAttacked & DSL.IsMeleeAttack(), by: DSL.Owner);
}

/// <summary>While the unit is unhurt. Its normal attacks have a sequel, too.</summary>
public sealed class PowerTrip_FullHealthEffect() : BonusEffect(TriggeredAbilityType.PowerTrip)
{
    protected override AbilityTrigger ActiveWhen => !DSL.IsDamaged(DSL.Owner);
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), IsNormalAttack & OwnerAttacks, by: DSL.Owner);
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & !DSL.CasterIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.PowerTrip, actor: DSL.Owner, caster: DSL.Owner, target: DSL.Target);
}

/// <summary>Whoever adds it says how many hits. For wounded friends that charge or fly.</summary>
public sealed class LordOfTheHost_ExtraHitEffect() : StaticStatModifierEffect(TriggeredAbilityType.LordOfTheHost)
{
    protected override TargetsSelector Targets => DSL.Filter(
        LordOfTheHost_ExtraDamageEffect.GetFastFriends(DSL, Constant(Const.range)),
        !DSL.AmountIsGreater(DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.CurrentPct), Constant(Const.healthPct)));
}

/// <summary>The rest of the attack that the unit has begun to block does not reach it.</summary>
public sealed class JestersPanoply_IgnoreHitsEffect() : BaseEffect(TriggeredAbilityType.JestersPanoply)
{
    public override int Priority => 1000;
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget;
}

/// <summary>Hits that come on top of an attack, with damage and a profile of their own.</summary>
public abstract class AddedHitsEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null) : BonusEffect(sourceAbility, unitEffectType)
{
    /// <summary>Anything between the two, and their average in predictions.</summary>
    protected EffectAdditionalHits Hits(
        AbilityTrigger when, IAmountFormula min, IAmountFormula max, DamageProfileType? profile, IAmountFormula hits, bool forceOverkill = false) =>
        EffectAdditionalHits.Create(when, DSL.RandomAmount(min, max), profile ?? DamageProfileType.None, hits, forceOverkill, DSL.Average(min, max));

    protected EffectAdditionalHits Hits(
        AbilityTrigger when, IAmountFormula damage, DamageProfileType? profile, IAmountFormula hits, bool forceOverkill = false) =>
        EffectAdditionalHits.Create(when, damage, profile ?? DamageProfileType.None, hits, forceOverkill);

    /// <summary>The first hit of the attack again, but no more than the ability allows.</summary>
    protected EffectAdditionalHits FirstHitAgain(AbilityTrigger when, IAmountFormula? hits = null) =>
        EffectAdditionalHits.Create(when, DSL.FirstHitDamageInCurrentAttack(), DamageProfileType.None, hits, maxDamage: Variable(Var.maxDmg));
}

/// <summary>For friends in range of the banner.</summary>
public sealed class HelveriBannerEffect() : AddedHitsEffect(TriggeredAbilityType.HelveriBanner)
{
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);
    protected override EffectAdditionalHits? AddedHits => FirstHitAgain(OwnerAttacksInMelee, Constant(Const.extraHits));
}

/// <summary>On whoever has been marked, until the unit behind it dies.</summary>
public sealed class MasterAnnihilator_extraHitEffect() : AddedHitsEffect(TriggeredAbilityType.MasterAnnihilator, UnitEffectType.Negative)
{
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitDeath) & DSL.AreEqual(DSL.Target, SourceUnit);
    protected override EffectAdditionalHits? AddedHits => FirstHitAgain(OwnerIsAttacked & !DSL.DamageProfileIs(DamageProfileType.Psychic));
}

public sealed class CordClaw_AdditionalHitsEffect() : AddedHitsEffect(ActiveAbilityType.CordClaw)
{
    protected override EffectAdditionalHits? AddedHits => Hits(
        DSL.OwnerIsActor, Variable(Var.minDmg_2), Variable(Var.maxDmg_2), Config.GetDamageProfile() ?? DamageProfileType.DirectDamage,
        Constant(Const.nrOfHits_2));
}

public sealed class ExemplarOfTheMesharo_AdditionalHitsEffectEffect() : AddedHitsEffect(ActiveAbilityType.ExemplarOfTheMesharo)
{
    protected override EffectAdditionalHits? AddedHits => Hits(OwnerAttacks, Variable(Var.dmg), Config.GetDamageProfile(), Constant(Const.nrOfHits));
}

/// <summary>For friends beside the unit who shoot.</summary>
public sealed class ExplosiveMaladies_ExtraRangedAttackEffect() : AddedHitsEffect(TriggeredAbilityType.ExplosiveMaladies)
{
    protected override TargetsSelector Targets => DSL.UnitsWithRangedWeapons(AdjacentFriends);

    protected override EffectAdditionalHits? AddedHits =>
        Hits(OwnerAttacksFromAfar, Variable(Var.extraDmg), Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}

/// <summary>For friends of Chaos beside the unit.</summary>
public sealed class ExplosiveMaladies_ExtraMeleeAttackEffect() : AddedHitsEffect(TriggeredAbilityType.ExplosiveMaladies)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);

    protected override EffectAdditionalHits? AddedHits =>
        Hits(OwnerAttacksInMelee, Variable(Var.extraDmg), Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}

public sealed class FearOfTheUnseen_ExtraDamageEffect() : AddedHitsEffect(ActiveAbilityType.FearOfTheUnseen)
{
    protected override EffectAdditionalHits? AddedHits => Hits(
        OwnerAttacksInMelee, Variable(Var.minDmg), Variable(Var.maxDmg), Config.GetDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}

public sealed class FoulInfusion_ExtraHitsEffect() : AddedHitsEffect(ActiveAbilityType.FoulInfusion)
{
    protected override EffectAdditionalHits? AddedHits => Hits(OwnerAttacksInMelee, Variable(Var.dmg), Config.GetDamageProfile(), Constant(Const.nrOfHits));
}

/// <summary>For friends of Chaos beside the unit: daemons always, the others when they shoot.</summary>
public sealed class InfernalPacts_AdditionalHitsEffect() : AddedHitsEffect(TriggeredAbilityType.InfernalPacts)
{
    protected override TargetsSelector Targets
    {
        get
        {
            var friends = DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);
            return DSL.Unique(DSL.UnitsWithRangedWeapons(friends) + DSL.UnitsWithTrait(friends, UnitTrait.Daemon));
        }
    }

    protected override EffectAdditionalHits? AddedHits => Hits(
        OwnerAttacks & (DSL.IsRangedAttack() | DSL.HasTrait(DSL.Owner, UnitTrait.Daemon)), Variable(Var.minDmg), Variable(Var.maxDmg),
        Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits));
}

internal sealed class HitEffectRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraHits, () => new DefenderOfTheCommonWeal_ExtraHitsEffect(isDrone: false));
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraHitsDrone, () => new DefenderOfTheCommonWeal_ExtraHitsEffect(isDrone: true));
    }
}
