/*
 * Changes stats under special conditions, for friends around an owner, and for drones and those
 * who summon them. Simple effects only set Targets, ActiveWhen or EndsWhen and leave the change to
 * their base class; those on DynamicStatModifierEffect also name the ability and the variable that
 * supply the amount. Others write stats themselves: ApplyInternal adds a modification,
 * RevertInternal resets it, and UpdateInternal decides what a repeated addition does.
 * Modifications add up, so an update that must not stack reverts first. The last two effects leave
 * stats alone and change abilities through OperationProcessor.
 */
namespace KalnBattle;

// Effects that change the stats of units in special cases or for special units. Whoever adds one says which stat, and by how much unless
// the effect knows that itself.

// Only while something holds

public sealed class AnvilShield_BlockChanceBelowHealthCapEffect() : StaticStatModifierEffect(TriggeredAbilityType.AnvilShield)
{
    /// <summary>
    /// The constant comes first, so this holds while the health percentage is at or below
    /// healthPct: with 50, a unit at 50 or 49 percent gets the bonus and one at 51 does not.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsEqualOrGreater(Constant(Const.healthPct), DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.CurrentPct));
}

/// <summary>Against an attacker on ice, until the attack is over.</summary>
public sealed class AnvilShield_FrozenAttackerAdvantageEffect() : StaticStatModifierEffect(TriggeredAbilityType.AnvilShield)
{
    /// <summary>
    /// Ends with the ability that had the source unit of this effect as its target; abilities aimed
    /// at others leave it in place. The ice is not tested here, so whoever adds the effect has to
    /// do it.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.UnitPostAbility) & DSL.AreEqual(DSL.Target, SourceUnit);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

/// <summary>
/// Shows that the owner pierces more when it charges. The stat itself never changes, as nobody is charged while effects look at the board;
/// <see cref="EffectType.BloodChalice_HealOnAttack"/> pierces.
/// </summary>
public sealed class BloodChalice_ExtraPiercingEffect() : StaticStatModifierEffect(ActiveAbilityType.BloodChalice)
{
    protected override AbilityTrigger ActiveWhen => DSL.IsCharging(DSL.Owner, DSL.Target);
}

/// <summary>For a badly wounded owner.</summary>
public sealed class VisionsOfHeresy_ExtraPierceEffect() : StaticStatModifierEffect(TriggeredAbilityType.VisionsOfHeresy)
{
    /// <summary>
    /// The limit itself counts: with healthPct at 30, an owner at exactly 30 percent already
    /// pierces more.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.StatPercentageIsBelowOrEqual(DSL.Owner, StatType.Health, Constant(Const.healthPct));
}

/// <summary>In every other round.</summary>
public sealed class ReinforcedHiveNode_ExtraArmorEffect() : StaticStatModifierEffect(TriggeredAbilityType.ReinforcedHiveNode)
{
    /// <summary>
    /// The rule for the rounds lives in ReinforcedHiveNodeAbility and is shared with
    /// ReinforcedHiveNode_ExtraBlockEffect, so that armour and block come and go in the same
    /// rounds.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => ReinforcedHiveNodeAbility.GetEffectActiveCondition(DSL);
}

/// <inheritdoc cref="ReinforcedHiveNode_ExtraArmorEffect"/>
public sealed class ReinforcedHiveNode_ExtraBlockEffect() : StatOverrideEffect(isModifiable: false, TriggeredAbilityType.ReinforcedHiveNode)
{
    protected override AbilityTrigger ActiveWhen => ReinforcedHiveNodeAbility.GetEffectActiveCondition(DSL);
}

/// <summary>Until the owner next deals damage.</summary>
public sealed class ShockAssaultBuffEffect : StaticStatModifierEffect
{
    /// <summary>
    /// Damage that others deal does not end the buff, nor does an ability of the owner that raises
    /// no AttackDamageAttack event.
    /// </summary>
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;
}

/// <summary>Until the owner next uses its ability.</summary>
public sealed class InspiredToGreatness_OverrideLevelEffect() : StatOverrideEffect(isModifiable: true)
{
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitActiveAbility) & DSL.OwnerIsCaster;
}

// Always

public sealed class ChampionOfTheFeast_ReduceArmorEffect() : StaticStatModifierEffect(TriggeredAbilityType.ChampionOfTheFeast, canBeImmuneTo: true);

public sealed class EnvArmourSuppliedArmourBuffEffect() : StaticStatModifierEffect(TriggeredAbilityType.EnvArmourSupplies);

public sealed class SwarmHitReductionEffect : StaticStatModifierEffect;

/// <summary>Better critical hits.</summary>
public sealed class ActOfFaithBuffEffect() : BaseEffect(TriggeredAbilityType.ActOfFaithAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        Change(target, effect, StatType.CriticalChance, Config.GetNumberConstant(Const.extraCritChance));
        // Starts from the initial value, not the current one, so bonuses that the unit already has
        // do not enlarge this one.
        var percentage = target.GetStat(StatType.CriticalDamage, StatPart.Initial) * Config.GetNumberConstant(Const.extraCritDmgPct);
        // Dividing by a decimal keeps the fraction for Ceiling to round up: 25 * 30 = 750 gives
        // 7.5 and so 8, where integer division would already have cut it to 7.
        Change(target, effect, StatType.CriticalDamage, (int)Math.Ceiling(percentage / 100m));
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ChangeStat(target, effect, new(StatType.CriticalChance, StatPart.ResetModification), 0);
        ChangeStat(target, effect, new(StatType.CriticalDamage, StatPart.ResetModification), 0, selectionType: UnitSelectionType.OnlyAliveAndTargetable);
    }

    private void Change(IEntity target, IEntity effect, StatType stat, int amount) =>
        ChangeStat(target, effect, new(stat, StatPart.Modification), amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);
}

/// <summary>In proportion to the owner's health.</summary>
public sealed class HypermorphEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.Hypermorph)
{
    /// <summary>
    /// Multiplies before it divides, as a percentage below 100 would otherwise become 0 in
    /// integers. The fraction is dropped: 45 health at 25 percent gives 1125 / 100 = 11. The amount
    /// follows current health, so it shrinks as the unit is hurt.
    /// </summary>
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        target.GetStat(StatType.Health, StatPart.Current) * Config.GetNumberConstant(Const.healthPct) / 100;
}

/// <summary>The owner can walk a tile further, however often it receives the effect.</summary>
public sealed class RelentlessMarchEffect() : BaseEffect(TriggeredAbilityType.RelentlessMarch)
{
    /// <summary>
    /// RelentlessMarchDangerZoneEffect reads the same number, so the movement granted and the zone
    /// threatened stay in step.
    /// </summary>
    public static int GetExtraMovementAmount() => 1;

    /// <summary>
    /// There is deliberately no UpdateInternal here that applies again, unlike in other effects: it
    /// would add a second tile to the first.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => ChangeStat(
        target, effect, new(StatType.Movement, StatPart.Modification), GetExtraMovementAmount(), selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeStat(target, effect, new(StatType.Movement, StatPart.ResetModification), 0);
}

/// <summary>Friends next to the owner threaten a tile more, as they can come along.</summary>
public sealed class RelentlessMarchDangerZoneEffect() : BaseEffect(TriggeredAbilityType.RelentlessMarch)
{
    protected override TargetsSelector Targets => DSL.AdjacentFriends(DSL.Owner, unique: true);

    /// <summary>
    /// Touches no stat. It only widens the danger zone, while the movement itself comes from
    /// RelentlessMarchEffect.
    /// </summary>
    protected override EffectRangeBonus? CreateRangeBonusForDangerZone(AbilityState abilityState, IEntity owner, IEntity effect) =>
        new EffectRangeBonus { Trigger = DSL.OwnerIsActor, ExtraRange = RelentlessMarchEffect.GetExtraMovementAmount() };
}

// For friends around the owner. The numbers are those of the ability as the unit behind the effect has it.

public sealed class ProtectorImperativeEffect() : StaticStatModifierEffect(ActiveAbilityType.PraxillaImperatives)
{
    /// <summary>
    /// The trait is asked of the friends only; the owner is added afterwards and profits whether it
    /// is mechanical or not.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Owner + DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Mechanical);
}

public sealed class FirstAmongTraitors_ExtraDmgEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.FirstAmongTraitors, Var.extraDmg, TriggeredAbilityType.FirstAmongTraitors)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(DSL.SurroundingFriends(DSL.Owner, 1, unique: true), UnitTrait.Chaos);
}

public sealed class BodjitForceFieldEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.BodjitForceField, Var.extraArmor, TriggeredAbilityType.BodjitForceField)
{
    protected override TargetsSelector Targets => DSL.AdjacentFriends(DSL.Owner, unique: true);
}

public sealed class LionHelm_ExtraBlockDamageEffect() : DynamicStatModifierEffect(TriggeredAbilityType.LionHelm, Var.blockDmg, TriggeredAbilityType.LionHelm)
{
    /// <summary>
    /// Reaches all friends within range, whereas LionHelm_ExtraBlockChanceEffect keeps only those
    /// of one faction. Both read the same constant, so an Umbrathi friend in range gets both
    /// bonuses and another friend just this one.
    /// </summary>
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);
}

public sealed class LionHelm_ExtraBlockChanceEffect() : DynamicStatModifierEffect(TriggeredAbilityType.LionHelm, Var.blockChance, TriggeredAbilityType.LionHelm)
{
    protected override TargetsSelector Targets =>
        DSL.UnitsFromFaction(DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true), UnitFaction.Umbrathi);
}

public sealed class RitesOfBattleExtraDmgEffect() : DynamicStatModifierEffect(TriggeredAbilityType.RitesOfBattle, Var.extraDmg)
{
    /// <summary>
    /// Together with RitesOfBattleExtraDmgDominionEffect this splits the same neighbours by one
    /// trait: those without it get extraDmg, those with it extraDmg_2, and nobody gets both. That
    /// holds only as long as both start from Neighbours and test the same trait.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutTrait(Neighbours(DSL), UnitTrait.Dominion, UnitSelectionType.OnlyTargetable);

    internal static TargetsSelector Neighbours(DSLFactory dsl) =>
        dsl.AdjacentFriends(dsl.Owner, unique: true, UnitSelectionType.OnlyTargetable);
}

public sealed class RitesOfBattleExtraDmgDominionEffect() : DynamicStatModifierEffect(TriggeredAbilityType.RitesOfBattle, Var.extraDmg_2)
{
    protected override TargetsSelector Targets =>
        DSL.UnitsWithTrait(RitesOfBattleExtraDmgEffect.Neighbours(DSL), UnitTrait.Dominion, UnitSelectionType.OnlyTargetable);
}

public sealed class Spotter_ExtraDmg_Effect() : DynamicStatModifierEffect(TriggeredAbilityType.Spotter, Var.extraDmg, TriggeredAbilityType.Spotter)
{
    /// <summary>Whether the unit profits when it is near enough to the owner.</summary>
    public static AbilityTrigger UnitIsAffected(DSLFactory dsl, TargetsSelector unit) =>
        dsl.AreFriends(unit, dsl.Owner) & dsl.HasTrait(unit, UnitTrait.HeavyWeapon);

    /// <summary>
    /// Static, like UnitIsAffected, so that code without an instance can ask who would profit and
    /// how near they must be. UnitIsAffected leaves out the distance, so its callers need this
    /// number as well.
    /// </summary>
    public static int GetRange(AbilityConfiguration configuration) => configuration.GetNumberConstant(Const.range);

    /// <summary>
    /// Has to select by the same friendship and trait as UnitIsAffected; if one changes and the
    /// other does not, the answer given beforehand no longer matches the bonus.
    /// </summary>
    protected override TargetsSelector Targets =>
        DSL.UnitsWithTrait(DSL.SurroundingFriends(DSL.Owner, GetRange(Config), unique: true), UnitTrait.HeavyWeapon);
}

public sealed class StandVigil_ExtraArmorEffect() : DynamicStatModifierEffect(TriggeredAbilityType.StandVigil, Var.extraArmor, TriggeredAbilityType.StandVigil)
{
    /// <summary>
    /// The range is no constant but a number stored for the source unit under this ability and the
    /// key "RANGE". Whatever stores it must use the same ability, unit and key.
    /// </summary>
    protected override TargetsSelector Targets => DSL.NormalUnits(
        DSL.SurroundingFriends(DSL.Owner, DSL.GetPersistentData(TriggeredAbilityType.StandVigil, SourceUnit, "RANGE"), unique: true));
}

/// <summary>Some fight harder after an execution, and do not tire.</summary>
public sealed class SummaryExecutionEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.SummaryExecution, Var.extraDmg_2, TriggeredAbilityType.SummaryExecution)
{
    protected override TargetsSelector Targets => Witnesses(DSL);

    /// <summary>
    /// Distance plays no part: friends anywhere count if they are alive and have the trait.
    /// SummaryExecution_AlwaysEffectEffect selects the same units but gives them extraDmg instead
    /// of extraDmg_2.
    /// </summary>
    internal static TargetsSelector Witnesses(DSLFactory dsl) =>
        dsl.UnitsWithTrait(dsl.Friends(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.BattleFatigue);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // The base class raises the stat, so without this call only the protection from fatigue
        // would be left.
        base.ApplyInternal(owner, target, effect);
        // Hangs the second effect on this one as its sub-effect, once for each unit that gets the
        // bonus.
        AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
    }
}

public sealed class SummaryExecution_AlwaysEffectEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.SummaryExecution, Var.extraDmg, TriggeredAbilityType.SummaryExecution)
{
    protected override TargetsSelector Targets => SummaryExecutionEffect.Witnesses(DSL);
}

public sealed class PsychicFortress_ExtraBlockChanceEffect : MultiValueStatEntryEffect
{
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, 1, unique: true);
}

// For drones and summoners

/// <summary>A drone strikes first with the numbers of the unit that sent it.</summary>
public sealed class RK36SniperDroneSquad_InitialDmgEffect : BaseEffect
{
    /// <summary>
    /// Both applying and resetting walk this list, so a stat added here is also taken back.
    /// </summary>
    private static readonly StatType[] _stats = [StatType.Attack, StatType.CriticalChance, StatType.CriticalDamage, StatType.ExtraHits];

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Without a parent there is nothing to copy, and the drone keeps its own numbers.
        if (owner.GetParentUnit(State) is not { } parent) return;
        foreach (var stat in _stats) ApplyStat(stat, parent, target, effect);
    }

    /// <summary>Another modification would add to the one that is there.</summary>
    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Resets first and then copies the parent's current numbers afresh: a parent with attack
        // 20 gives 20 after a second addition too, not 40.
        RevertInternal(owner, target, effect);
        ApplyInternal(owner, target, effect);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        foreach (var stat in _stats) ResetStat(stat, target, effect);
    }

    private void ApplyStat(StatType stat, IEntity parent, IEntity target, IEntity effect) => ChangeStat(
        target, effect, new(stat, StatPart.Modification), parent.GetStat(stat, StatPart.Current), selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    private void ResetStat(StatType stat, IEntity target, IEntity effect) => ChangeStat(target, effect, new(stat, StatPart.ResetModification), 0);

    /// <summary>
    /// The borrowed numbers last for one attack: once the drone has dealt its damage, the effect
    /// removes itself.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

/// <summary>Takes away the drone's own attack damage meanwhile.</summary>
public sealed class RK36SniperDroneSquad_ResetInitialDmgEffect : BaseEffect
{
    /// <summary>
    /// The counterpart to the borrowed attack: a drone with 6 of its own and 20 from its parent
    /// strikes with 6 + 20 - 6 = 20. It covers attack only, so the drone's own critical values and
    /// extra hits still count.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        Change(target, effect, StatPart.Modification, -owner.GetStat(StatType.Attack, StatPart.Initial));

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Without the reset a second addition would subtract the drone's attack twice, -12 instead
        // of -6.
        RevertInternal(owner, target, effect);
        ApplyInternal(owner, target, effect);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Change(target, effect, StatPart.ResetModification, 0);

    private void Change(IEntity target, IEntity effect, StatPart part, int amount) =>
        ChangeStat(target, effect, new(StatType.Attack, part), amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    /// <summary>
    /// The same trigger as in RK36SniperDroneSquad_InitialDmgEffect, so that the borrowed attack
    /// and this deduction end with the same attack.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

/// <summary>As long as the owner lives, its summoner summons more, and further away.</summary>
public sealed class ListenUpMaggotsEffect() : BaseEffect(TriggeredAbilityType.ListenUpMaggots)
{
    private static readonly AbilityConstantType[] _raised = [Const.range, Const.nrOfSummons];

    protected override AbilityTrigger ActiveWhen => DSL.IsAlive(DSL.Owner);
    /// <summary>
    /// The parent is selected in whatever state it is, as UnitSelectionType.Any says, so one that
    /// cannot be targeted is still reached.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Units(DSL.Parent(DSL.Owner), unique: true, UnitSelectionType.Any);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => Change(target, 1);
    /// <summary>
    /// Takes back exactly what this owner added instead of initialising the number, which would
    /// also wipe out what others gave. With two such owners that add 1 summon each, the summoner
    /// has 2 more, and 1 more after one of them dies.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Change(target, -1);

    private void Change(IEntity target, int sign)
    {
        // Each constant is both the key in this effect's configuration, which gives the amount,
        // and the number of the summoner's active ability that is changed.
        foreach (var constant in _raised)
            OperationProcessor.AddUnitActiveAbilityModification(target, new((AbilityConstantType?)constant), sign * Config.GetNumberConstant(constant));
    }
}

/// <summary>Lends its owner an ability.</summary>
public sealed class MasterOfTheTutelariesEffect() : BaseEffect(ActiveAbilityType.MasterOfTheTutelaries)
{
    /// <summary>
    /// The lent ability works with the ability state behind this effect, so it follows the ability
    /// that lends it. It stays until RevertInternal removes it, which goes by type alone.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddTriggeredAbility(target, TriggeredAbilityType.MasterOfTheTutelaries_Summon, GetAbilityState(effect));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.RemoveTriggeredAbility(target, TriggeredAbilityType.MasterOfTheTutelaries_Summon);
}
