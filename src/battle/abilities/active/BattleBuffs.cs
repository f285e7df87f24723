/*
 * Builds abilities that strengthen the caster or its friends, some of which also make the caster
 * or others attack. Targeting options, and in some classes a dynamic rule, decide whether an
 * ability may be used. ExecuteBehaviour then selects the units and hands one chain of behaviours
 * to Execute, in which bonuses stand before the attacks that should profit from them. Durations
 * are given partly in turns and partly in rounds converted by TurnsFromRounds, so check the unit
 * before changing a number.
 */
namespace KalnBattle;

// Abilities that strengthen the caster and its friends for some rounds. Those that heal are in SupportForFriends.cs.

/// <summary>All friends next to the caster but heroes act at once, as strong as the ability says.</summary>
public sealed class AdaptiveStrategyAbility() : AActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    /// <summary>
    /// A dynamic rule answers with the rule that is broken, or None if the target is fine. Heroes
    /// break it here.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.HasTrait(UnitTrait.Hero) ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The attack value must be overridden before the units act and be removed afterwards. The
        // removal goes through all living friends instead of the adjacent ones, because a unit may
        // have left the caster's side while acting and would otherwise keep the override.
        var adjacent = NonHeroFriends(DSL.AdjacentUnits(DSL.Caster, unique: true));
        Execute(
            DSL.If(
                DSL.UnitHasTriggeredAbility(DSL.Caster, TriggeredAbilityType.RelentlessMarch),
                DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.RelentlessMarch))
            + DSL.AddStatOverrideEffect(adjacent, EffectType.AdaptiveStrategy_DmgOverride, StatType.Attack, MinMaxDamage(abilityState), isHidden: true)
            + DSL.PerformAIAction(adjacent, actAsAGroup: false, forced: true)
            + DSL.RemoveEffect(NonHeroFriends(DSL.AllAliveUnits()), EffectType.AdaptiveStrategy_DmgOverride),
            entities);
    }

    /// <summary>
    /// Both the override and its removal use this filter, so a change to it affects who gets the
    /// value and who loses it alike.
    /// </summary>
    private TargetsSelector NonHeroFriends(TargetsSelector units) => DSL.Friends(DSL.Owner, units) - DSL.HeroUnits(units);
}

/// <summary>Hardens all of the caster's friends of one faction for two turns.</summary>
public sealed class CatalystAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Shared by the three modifiers so that they end together.
    /// </summary>
    private const int Turns = 2;

    /// <summary>
    /// The faction comes from the config. The caster is subtracted because it may belong to that
    /// faction itself.
    /// </summary>
    public TargetsSelector GetEffectTargetsSelector() =>
        DSL.UnitsFromFaction(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), Config.GetStringConstant(Const.factionId)) - DSL.Caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // One cached selection serves all three modifiers, so armor, block chance and block damage
        // go to the same units.
        var targets = DSL.Cache(GetEffectTargetsSelector());
        Execute(
            DSL.AddStaticStatModifierEffect(
                targets, EffectType.Catalyst_ExtraArmor_Effect, StatType.FixedArmor, Variable(Var.extraArmor, abilityState), Turns)
            + DSL.AddStaticStatModifierEffect(
                targets, EffectType.Catalyst_ExtraBlockChance_Effect, StatType.BlockChance, Constant(Const.blockChance), Turns)
            + DSL.AddStaticStatModifierEffect(
                targets, EffectType.Catalyst_ExtraBlockDamage_Effect, StatType.BlockDamage, Variable(Var.blockDmg, abilityState), Turns),
            entities);
    }
}

/// <summary>Lets friends around hit harder for two rounds. The caster attacks an enemy next to it.</summary>
public sealed class CrusadeOfWrathAbility() : AActiveAbility(
    new(true, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsFriendly), AbilityAttackType.Others)
{
    /// <summary>
    /// The distance is measured from DSL.CasterTile whatever is passed in. The parameter only
    /// decides whose friends count and who is left out.
    /// </summary>
    public TargetsSelector GetBuffTargets(TargetsSelector caster) =>
        DSL.Friends(caster, DSL.SurroundingUnits(DSL.CasterTile, Constant(Const.range), unique: true, includeCenter: false)) - caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var targets = GetBuffTargets(DSL.Caster);
        var turns = DSL.TurnsFromRounds(2);
        // The caster is not among the targets, so its own attack gains nothing from these two
        // modifiers. The condition drops the attack when no enemy is in reach, and otherwise one
        // is picked at random.
        Execute(
            DSL.AddStaticStatModifierEffect(
                targets, EffectType.CrusadeOfWrath_ExtraDamage, StatType.Attack, Variable(Var.extraDmg, abilityState), turns)
            & (DSL.AddStaticStatModifierEffect(
                    targets, EffectType.CrusadeOfWrath_ExtraPierce, StatType.ExtraPierceMelee, Variable(Var.extraPierceRatio, abilityState), turns)
                + DSL.If(AdjacentAttackTargets(), DSL.UseNormalAttack(DSL.Owner, DSL.PickRandomly(AdjacentAttackTargets(), 1), AbilityType))),
            entities);
    }
}

/// <summary>Protects some friends for a round, and fills them with vengeance. Those who have sworn it come first.</summary>
public sealed class ShroudPsalmAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Without another living friend the caster is refused, as there would be nobody to protect.
    /// Otherwise the base class decides.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        GetFriends(DSL.Get(caster)).Count() > 0 ? base.GetDynamicInvalidCasterReason(caster, casterTiles) : TargetingRule.CasterMatchesDynamicRule;

    private TargetsSelector GetFriends(TargetsSelector caster) => DSL.Friends(caster, DSL.AllAliveUnits()) - caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // A sworn friend scores from 9 to 11 and any other from -1 to 1. The ranges do not
        // overlap, so chance only settles the order within each group. Keep the 10 well above the
        // random span if you change either.
        var priority = DSL.Sum(
            DSL.ConditionalAmount(DSL.UnitHasTriggeredAbility(DSL.ActiveTarget, TriggeredAbilityType.VengeanceForTheSerathon), 10, 0), DSL.RandomAmount(-1, 1));
        // The choice depends on chance, so it is cached to give all three effects the same
        // friends.
        var targets = DSL.Cache(
            DSL.First(DSL.SortByFormula(DSL.Randomize(GetFriends(DSL.Caster)), priority), Constant(Const.nrOfTargets)), matchAbilityEntities: false);
        var turns = DSL.TurnsFromRounds(1);
        // The first two effects last one round. MachineVengeance is given no duration here, but a
        // starting level from the config.
        Execute(
            AddEffect(EffectType.ShroudPsalm, targets, turns)
            + DSL.AddStaticStatModifierEffect(targets, EffectType.ShroudPsalm_Armor, StatType.FixedArmor, Variable(Var.extraArmor, abilityState), turns)
            + DSL.AddEffect(
                EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, targets,
                new AddEffectBehaviourOptions { StartLevel = Constant(Const.effectLevel) }),
            entities);
    }
}

/// <summary>Strikes an enemy in reach, and changes places with a friend afterwards.</summary>
public sealed class SorcerousFacadeAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly), AbilityAttackType.Others)
{
    /// <summary>
    /// The nearest enemy that the caster could hit with a normal attack from its present tile. It
    /// is cached because the attack and the check for deaths must mean the same unit.
    /// </summary>
    public TargetsSelector GetTarget() => DSL.Cache(
        DSL.First(DSL.SortByDistance(DSL.ValidNormalAttackTargets(DSL.Caster, DSL.CasterTile), DSL.Caster), 1), matchAbilityEntities: false);

    /// <summary>
    /// The chosen target is the friend to change places with, not the one to be struck. It must be
    /// Thessik, and the caster needs someone to attack from where it stands, or the strike would
    /// have no target.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.HasTrait(UnitTrait.Thessik) && BattleQuery.HasValidTargets(caster, casterTiles, caster.GetNormalAttackType())
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var enemy = GetTarget();
        // The additional hits go to both the caster and the friend, and must be there before the
        // attack. Deaths are settled before the switch is triggered. The change of places itself
        // belongs to that delayed ability, not to this chain.
        Execute(
            AddEffect(EffectType.SorcerousFacade_AdditionalHits, DSL.Caster + DSL.Target, DSL.TurnsFromRounds(1))
            + DSL.UseNormalAttack(DSL.Caster, enemy, AbilityType)
            + DSL.KillDeadUnits(DSL.Caster, enemy)
            + DSL.TriggerAbilityDelayed(DSL.Owner, TriggeredAbilityType.SorcerousFacade_Switch),
            entities);
    }
}

/// <summary>Protects the friends around for a round. When heroes have fallen, the caster gets stronger and attacks.</summary>
public sealed class UnbreakableDutyAbility() : AActiveAbility(
    new(true, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    /// <summary>
    /// Looks only at dead friends. ExecuteBehaviour needs a count of at least two, so with one
    /// fallen unit the caster gives protection but gains nothing itself.
    /// </summary>
    public IAmountFormula GetAmountOfDeadDominionUnits() => DSL.Count(DSL.UnitsWithTraits(
        DSL.Friends(DSL.Owner, DSL.AllDeadUnits(), UnitSelectionType.Any), [UnitTrait.Dominion, UnitTrait.Hero], UnitSelectionType.Any));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var extraHealth = Variable(Var.extraHp, abilityState);
        // Only built here. It runs as the last part of the rage below, and only if an enemy is in
        // reach.
        var attack = DSL.UseActiveAbility(DSL.Owner, DSL.PickRandomly(AdjacentAttackTargets(), 1), ActiveAbilityType.Brem_NormalAttack, AbilityType);
        // Health takes two steps, because the modifier and the current health are separate. With
        // 30 extra, a caster at 40 of 100 ends at 70 of 130. The damage bonus comes before the
        // attack so that the attack already has it. None of the modifiers is given a duration.
        var rage = DSL.AddStaticStatModifierEffectToOwner(EffectType.UnbreakableDuty_Health, StatType.Health, extraHealth)
            + DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Add, extraHealth)
            + DSL.AddStaticStatModifierEffectToOwner(EffectType.UnbreakableDuty_Damage, StatType.Attack, Variable(Var.extraDmg, abilityState))
            + DSL.If(AdjacentAttackTargets(), attack);
        // The reduction effect is put on the owner for one round, whether or not the rage follows.
        // No friends are selected here.
        Execute(
            DSL.AddEffect(EffectType.UnbreakableDuty_DamageReduction, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(1))
            + DSL.If(DSL.AmountIsEqualOrGreater(GetAmountOfDeadDominionUnits(), DSL.Two), rage),
            entities);
    }
}

/// <summary>Strikes back at all attackers for a round, and keeps watch though it has acted.</summary>
public sealed class WarConstructAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    /// <summary>
    /// The range allows the caster only, so both effects end up on the same unit. They last equally
    /// long, which keeps the counter attack and the overwatch exception together.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AddEffect(EffectType.WarConstruct_CounterAttack, AbilityStateReference, DSL.Target, DSL.TurnsFromRounds(1))
        + DSL.AddEffect(EffectType.IgnoreUsedAbilityInOverwatch, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(1)),
        entities);
}

/// <summary>The caster and its friends who fight in melee hit harder this turn.</summary>
public sealed class WarHowlAbility() : AActiveAbility(
    new(TargetingOptions.SelfCastIfValidCasterTargetingOptions, TargetingRule.CasterHasNotMoved), AbilityAttackType.Others)
{
    /// <summary>
    /// Together with ActiveAbilityIsUsed below, this keeps the howl from ending the turn or
    /// counting as the caster's used ability.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => DSL.False;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;

    /// <summary>
    /// Summons and friends with ranged weapons are left out. The owner is removed here and added
    /// again by ExecuteBehaviour, so it gets the bonus without passing these filters.
    /// </summary>
    public TargetsSelector OtherBuffTargets() =>
        DSL.UnitsWithoutRangedWeapons(DSL.UnitsWithoutTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitTrait.Summon));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(AddEffect(EffectType.WarHowl_ExtraDamage_Unstoppable, DSL.Owner + OtherBuffTargets(), DSL.One), entities);
}
