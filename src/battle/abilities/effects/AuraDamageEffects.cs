/*
 * Passes combat bonuses on to other units. Most effects override Targets to select who receives
 * them, and AttackDamage then gives the amount and the trigger that an attack must meet.
 * Scorv_ExtraDmgEffect and PsychicStalk_ExtraAttackDamageEffect select no targets and instead
 * narrow their triggers by damage profile and by the unit being hit. Selectors and conditions that
 * take a DSLFactory are static, so they can be used without an effect instance.
 */
namespace KalnBattle;

// Others than the unit that has one of these hit harder: friends around it, mostly.

/// <summary>Half of what the unit itself has.</summary>
public sealed class BeaconOfRage_FriendlyExtraDamageEffect() : BonusEffect(TriggeredAbilityType.BeaconOfRage)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);
    protected override EffectBonus? AttackDamage => Plus(FriendlyDamageBonus(), OwnerAttacksInMelee, by: DSL.Owner);

    /// <summary>
    /// The level is multiplied in before halving: 4 extra damage at level 3 gives 12, of which
    /// friends get 6.
    /// </summary>
    private IAmountFormula FriendlyDamageBonus() => DSL.PercentageOf(DSL.Multiply(Variable(Var.extraDmg), DSL.EffectLevel(DSL.Effect)), 50);
}

/// <summary>For friends who have not moved yet.</summary>
public sealed class BioBarrage_ExtraDmg_Effect() : BonusEffect(TriggeredAbilityType.BioBarrage)
{
    /// <summary>
    /// Friends are picked from the units of the current turn, and one that gains the Moved flag no
    /// longer matches the selection.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutFlag(DSL.Friends(DSL.Owner, DSL.CurrentTurnUnits()), UnitFlag.Moved);
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), OwnerAttacksFromAfar);
}

public sealed class BroodProgenitor_ExtraDmg_Effect() : BonusEffect(TriggeredAbilityType.BroodProgenitor)
{
    protected override TargetsSelector Targets => ListedUnits(AdjacentFriends);
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar);
}

/// <summary>Against those whose armour has been weakened; for the unit and the machines beside it.</summary>
public sealed class ConquerorImperativeEffect() : BonusEffect(ActiveAbilityType.PraxillaImperatives)
{
    /// <summary>
    /// The owner is added without a trait test; only the adjacent friends have to be mechanical.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Owner + DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Mechanical);

    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacks & DSL.HasNegativeModifier(DSL.Target, [StatType.Armor, StatType.FixedArmor]));
}

/// <summary>Friends beside the boss hit harder and do not tire.</summary>
public sealed class DaBossIsWatchinEffect() : BonusEffect(TriggeredAbilityType.DaBossIsWatchin)
{
    protected override TargetsSelector Targets => AdjacentFriends;
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), DSL.OwnerIsActor);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
}

/// <param name="isDrone">A drone helps those whom its master does not.</param>
public sealed class DefenderOfTheCommonWeal_ExtraDmgEffect(bool isDrone) : BonusEffect(TriggeredAbilityType.DefenderOfTheCommonWeal)
{
    /// <summary>
    /// The drone's targets depend on whom the master's effect covers, so the two variants are given
    /// different priorities.
    /// </summary>
    public override int Priority => isDrone ? 0 : 100;

    /// <summary>
    /// Both variants pass the master's effect type, the drone too, since that is the effect it has
    /// to compare with.
    /// </summary>
    protected override TargetsSelector Targets =>
        DefenderOfTheCommonWealAbility.GetBaseBuffTargetSelector(DSL, isDrone, EffectType.DefenderOfTheCommonWeal_ExtraDmg);

    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar);
}

/// <summary>Against thessiks, while there are any.</summary>
public sealed class DestroyTheWitch_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.DestroyTheWitch)
{
    protected override AbilityTrigger ActiveWhen => AreThereThessiks(DSL);

    /// <summary>
    /// Looks at living enemies on the whole battlefield, without a range, so one distant thessik is
    /// enough to make the effect active.
    /// </summary>
    internal static AbilityTrigger AreThereThessiks(DSLFactory dsl) =>
        dsl.AmountIsGreaterThanZero(dsl.UnitsWithTrait(dsl.Enemies(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.Thessik));

    /// <summary>
    /// The owner is added to the friends within distance 1, and Unique keeps a unit from being
    /// selected twice.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Unique(DSL.SurroundingFriends(DSL.Owner, 1, unique: true) + DSL.Owner);
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksInMelee & TargetHas(UnitTrait.Thessik));
}

/// <summary>For emplacements that shoot far.</summary>
public sealed class FieldsOfFire_FriendlyBuffEffect() : BonusEffect(TriggeredAbilityType.FieldsOfFire)
{
    protected override TargetsSelector Targets => GetTargetsSelector(DSL);

    public static TargetsSelector GetTargetsSelector(DSLFactory dsl) =>
        dsl.UnitsWithTrait(dsl.Friends(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.Emplacement);

    /// <summary>
    /// A distance equal to the range already counts: with a range of 3, a target 3 tiles away
    /// qualifies and one 2 tiles away does not.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(
        Variable(Var.extraDmgPct), DSL.OwnerIsActor & DSL.AmountIsEqualOrGreater(DSL.MinDistance(DSL.Caster, DSL.Target), Constant(Const.range)),
        by: DSL.Owner);
}

/// <summary>For overwatch shots and retribution.</summary>
public sealed class LionHelm_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.LionHelm)
{
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);

    /// <summary>
    /// Each branch asks for the effect on the unit and also that the present attack stems from it.
    /// Without the second test, a unit with overwatch ready would hit harder with its ordinary
    /// attacks as well.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        Variable(Var.extraDmg),
        OwnerAttacks &
            ((DSL.HasEffect(DSL.Owner, EffectType.Overwatch_AutoAttack) & DSL.TriggeringEffectIs(EffectType.Overwatch_AutoAttack)) |
                (DSL.HasEffect(DSL.Owner, EffectType.GrimRetribution_CounterAttack) & DSL.CurrentAbilityIs(TriggeredAbilityType.GrimRetribution))),
        by: DSL.Owner);
}

public sealed class LordOfTheHost_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.LordOfTheHost)
{
    protected override TargetsSelector Targets => GetFastFriends(DSL, Constant(Const.range));

    /// <summary>Friends in range that charge or fly.</summary>
    internal static TargetsSelector GetFastFriends(DSLFactory dsl, IAmountFormula range)
    {
        var friends = dsl.SurroundingFriends(dsl.Owner, range, unique: true);
        // A friend with both traits appears in both selections, so Unique is needed to keep it
        // from being listed twice.
        return dsl.Unique(dsl.UnitsWithTrait(friends, UnitTrait.RapidAssault) + dsl.UnitsWithTrait(friends, UnitTrait.Flying));
    }

    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksInMelee, by: DSL.Effect) with { AbilityOrEffect = null };
}

/// <summary>For all of the faction beside the unit, friends and enemies.</summary>
public abstract class ZorvathEffect(TriggeredAbilityType sourceAbility) : BonusEffect(sourceAbility)
{
    protected override TargetsSelector Targets => DSL.UnitsFromFaction(DSL.AdjacentUnits(DSL.Owner, unique: true), UnitFaction.Skorrani);
}

public sealed class ZorvathOfTheBlades_ExtraDmg_Effect() : ZorvathEffect(TriggeredAbilityType.ZorvathOfTheBlades)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & DSL.IsMeleeAttack(), by: DSL.Owner);
}

public sealed class ZorvathOfTheStars_ExtraDmg_Effect() : ZorvathEffect(TriggeredAbilityType.ZorvathOfTheStars)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & DSL.IsRangedAttack(), by: DSL.Owner);
}

/// <summary>For abilities, not normal attacks, as far as the ability behind it has reached.</summary>
public sealed class StandVigil_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.StandVigil)
{
    /// <summary>
    /// The range is not a constant but is read from the ability's persistent data for SourceUnit.
    /// The key "RANGE" has to match the one under which the ability stores it.
    /// </summary>
    protected override TargetsSelector Targets => DSL.NormalUnits(
        DSL.SurroundingFriends(DSL.Owner, DSL.GetPersistentData(TriggeredAbilityType.StandVigil, SourceUnit, "RANGE"), unique: true));

    protected override EffectBonus? AttackDamage => PercentMore(Variable(Var.extraDmgPct), OwnerAttacks & !IsNormalAttack & DSL.IsAttackAbility());
}

/// <summary>Against targets that have been lit up.</summary>
public sealed class StructuralAnalyserAdjacentEffect() : BonusEffect(TriggeredAbilityType.StructuralAnalyser)
{
    protected override TargetsSelector Targets => AdjacentFriends;

    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar & DSL.HasEffect(DSL.Target, EffectType.Lumivex));
}

/// <summary>Against targets in a fire.</summary>
public sealed class TheBloodyHandedEffect() : UnstoppableEffect(TriggeredAbilityType.TheBloodyHanded)
{
    /// <summary>
    /// The owner is taken out of the living units first, so it does not receive its own aura, and
    /// no range applies. Through the base class those selected also become unstoppable, whether or
    /// not their targets stand in a fire.
    /// </summary>
    protected override TargetsSelector Targets =>
        DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits() - DSL.Owner), UnitFaction.Sylvarin);

    /// <summary>
    /// Only the target's main tile is checked, so a large unit with fire on another of its tiles
    /// does not count.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & DSL.HasEffect(DSL.MainTileOfUnits(DSL.Target), EffectType.Fire), by: SourceUnit);
}

/// <summary>Lies on one tile and counts for the whole battle, whoever attacks.</summary>
public sealed class Scorv_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.OnOnScorvDamageAbility)
{
    /// <summary>
    /// The damage trait and the vehicle are both required, and the trigger does not test who the
    /// attacker is.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), DSL.DamageProfileHasTrait(DamageTrait.OnScorv) & TargetHas(UnitTrait.Vehicle), by: DSL.Owner);
}

/// <summary>Enemies of the unit that stand in a fire suffer more from flames and minds, whoever attacks.</summary>
public sealed class PsychicStalk_ExtraAttackDamageEffect() : BonusEffect(TriggeredAbilityType.PsychicStalk)
{
    /// <summary>
    /// The attack must come from a unit or from the caster's own tile, and fire on any one of the
    /// target's tiles is enough. The percentage is limited by maxDmg: 50 percent of 30 damage would
    /// be 15, but a limit of 10 leaves 10.
    /// </summary>
    protected override CappedEffectBonus? CappedDefenceDamage => CappedEffectBonus.Create(
        (DSL.IsUnit(DSL.Caster) | DSL.CasterIsCasterTile) & DSL.AreEnemies(DSL.Target, DSL.Owner) &
            DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.Fire])) &
            DSL.DamageProfileIs([DamageProfileType.Psychic, DamageProfileType.Flame]),
        Variable(Var.extraDmgPct), Variable(Var.maxDmg));
}

internal sealed class AuraDamageEffectRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        // The constructor needs the isDrone argument, so each type gets its own factory; swapping
        // the two values would swap both targets and priorities.
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraDmg, () => new DefenderOfTheCommonWeal_ExtraDmgEffect(isDrone: false));
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone, () => new DefenderOfTheCommonWeal_ExtraDmgEffect(isDrone: true));
    }
}
