/*
 * Runs abilities cast for the caster's own side, from heals and stat effects to resurrections and
 * extra attacks. Targeting flags in the base constructor, and in some classes a dynamic check of
 * the current state, decide who may be chosen; ExecuteBehaviour then joins its steps and hands
 * them to Execute or ExecuteAtomic. Several abilities rest on the order of those steps: a bonus
 * has to be in place before the attack or heal that profits from it, and a reset comes after the
 * steps that look for spent abilities.
 */
namespace KalnBattle;

// Abilities that heal, strengthen and bring back friends, or set them in motion.

/// <summary>Mends or heals a friend, and lets one whose ability is spent use it again.</summary>
public sealed class InspiredToGreatnessAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly),
    AbilityAttackType.Others)
{
    /// <summary>
    /// The caster and bosses are refused. Another unit needs just one of three reasons: it can be
    /// healed, it can be repaired, or its active ability can be reset. So a friend that needs no
    /// healing still passes while its ability can be reset.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && !target.Equals(caster) && !target.HasTrait(UnitTrait.Boss) &&
        (AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true)
            || AttackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: true, removeEffects: true)
            || AttackQuery.EntityCanHaveActiveAbilityReset(target))
            ? TargetingRule.None
            : TargetingRule.ValidRequest;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Holds the target if its ability is used, and nobody otherwise. DSL.Target - spent is the
        // reverse, so only one of the two RepairOrHeal steps below has a unit to work on: hpToHeal
        // for a spent one, hpToHeal_2 for the other.
        var spent = DSL.UnitsWithUsedAbility(DSL.Target);
        // The lower of the two levels counts for the repeated ability: caster 3 and target 5 give
        // 3, caster 5 and target 2 give 2.
        var level = DSL.Min(DSL.AbilityLevelAmount(DSL.Owner, AbilityType), DSL.PrimaryActiveAbilityLevelAmount(DSL.ActiveTarget));
        // The reset has to stay last. Once it is done the target no longer counts as spent, and a
        // later step that uses this selector would find nobody.
        Execute(
            RepairOrHeal(spent, Variable(Var.hpToHeal, abilityState))
            & RepairOrHeal(DSL.Target - spent, Variable(Var.hpToHeal_2, abilityState))
            & DSL.AddStatOverrideEffect(spent, EffectType.InspiredToGreatness_OverrideLevel, StatType.ActiveAbilityLevel, level)
            & DSL.ResetActiveAbility(spent),
            entities);
    }

    /// <summary>
    /// The unit decides between repair and heal, so callers pass only the amount.
    /// </summary>
    private AbilityBehaviour RepairOrHeal(ITargetsSelector units, IAmountFormula amount) =>
        DSL.If(DSL.IsRepairable(units), DSL.Repair(DSL.Caster, units, amount, AbilityType), DSL.Heal(DSL.Caster, units, amount));
}

/// <summary>Strengthens a friend for two turns, and has it attack.</summary>
public sealed class MightOfHeroesAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    private const int Turns = 2;

    public override bool LetsTargetAttack => true;

    /// <summary>
    /// The three effects come before the attack, so the extra damage and hits already count for it.
    /// They share one duration and so run equally long.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Add(EffectType.MightOfHeroes_ExtraDamage, StatType.Attack, Variable(Var.extraDmg, abilityState))
        + Add(EffectType.MightOfHeroes_ExtraArmor, StatType.FixedArmor, Variable(Var.extraArmor, abilityState))
        + Add(EffectType.MightOfHeroes_ExtraHits, StatType.ExtraHits, Constant(Const.extraHit))
        + DSL.PerformAIAttackFromCurrentPosition(DSL.Target),
        entities);

    private AbilityBehaviour Add(EffectType effect, StatType stat, IAmountFormula amount) => DSL.AddStaticStatModifierEffect(DSL.Target, effect, stat, amount, Turns);
}

/// <summary>All of the caster's kin attack from where they stand.</summary>
public sealed class MyWillBeDoneAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The owner is taken out, so the cast gives it no attack of its own.
    /// </summary>
    public TargetsSelector GetAffectedSkorrani() =>
        DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitFaction.Skorrani);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(DSL.PerformAIAttackFromCurrentPosition(GetAffectedSkorrani()), entities);
}

/// <summary>Heals the caster, which blocks better for some rounds.</summary>
public sealed class MomentShackleAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public IAmountFormula GetHealAmount(AbilityState abilityState) => DSL.ConfigVar(Var.hpToHeal, abilityState, Config);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // One duration for all three effects, so the better blocking and the attack effect end
        // together.
        var turns = DSL.TurnsFromRounds(Constant(Const.nrOfRounds));
        // The block modifiers are dynamic and get no amount here, unlike the static ones in
        // MightOfHeroesAbility, which take theirs as an argument.
        Execute(
            DSL.Heal(DSL.Caster, DSL.Caster, GetHealAmount(abilityState))
            & DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.MomentShackle_ExtraBlockChance, StatType.BlockChance, turns)
            & DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.MomentShackle_ExtraBlockDamage, StatType.BlockDamage, turns)
            & AddEffect(EffectType.MomentShackle_Attack, DSL.Owner, turns),
            entities);
    }
}

/// <summary>Heals the caster and its friends around, the followers of chaos more than others.</summary>
public sealed class RevitalizingMalignancyAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsHealable | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Allowed only while there are 0 earlier uses.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    /// <summary>
    /// The owner is added before the filter, so its own traits can rule it out of the healing too.
    /// </summary>
    public TargetsSelector GetAllHealTargets() =>
        DSL.UnitsWithoutTraits(DSL.AdjacentFriends(DSL.Owner, DSL.CasterTiles, unique: true) + DSL.Owner, [UnitTrait.Dominion, UnitTrait.Mechanical]);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var amount = Variable(Var.hpToHeal, abilityState);
        // Followers of chaos get both amounts together: with 30 and 10 they are healed by 40, the
        // others by 30. The two filters below split the targets by this one trait, so nobody is
        // healed twice.
        var amountForChaos = DSL.Sum(amount, Variable(Var.hpToHeal_2, abilityState));
        ExecuteAtomic(
            DSL.Heal(DSL.Caster, DSL.UnitsWithoutTrait(GetAllHealTargets(), UnitTrait.Chaos), amount)
            + DSL.Heal(DSL.Caster, DSL.UnitsWithTrait(GetAllHealTargets(), UnitTrait.Chaos), amountForChaos),
            entities, GroupType.Ability_Heal);
    }
}

/// <summary>Heals the caster and its friends around, and brings some of the dead back beside it.</summary>
public sealed class RitesOfRestorationAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.AddCasterIfMatchesDynamicRule | TargetingRule.TargetIsHealable | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public TargetsSelector GetHealTargets() => DSL.Healable(DSL.Caster + DSL.AdjacentFriends(DSL.Caster, unique: true));
    public TargetsSelector GetResurrectTiles() => DSL.CanAddUnit(DSL.AdjacentTiles(DSL.CasterTile));

    /// <summary>
    /// A fallen friend needs the Dominion trait and must not be mechanical. As these units are
    /// dead, UnitSelectionType.Any is passed to each filter.
    /// </summary>
    public TargetsSelector GetPossibleResurrectTargets()
    {
        var fallen = DSL.Friends(DSL.Owner, DSL.AllDeadUnits(), UnitSelectionType.Any);
        return DSL.UnitsWithoutTrait(DSL.UnitsWithTrait(fallen, UnitTrait.Dominion, UnitSelectionType.Any), UnitTrait.Mechanical, UnitSelectionType.Any);
    }

    public TargetsSelector GetPossibleResurrectHeroTargets() =>
        DSL.UnitsWithTrait(GetPossibleResurrectTargets(), UnitTrait.Hero, UnitSelectionType.Any);

    public TargetsSelector GetPossibleResurrectSummonTargets() =>
        DSL.UnitsWithTrait(GetPossibleResurrectTargets(), UnitTrait.Summon, UnitSelectionType.Any);

    /// <summary>
    /// Allows the cast when at least one half of it has something to do. Bringing back needs both a
    /// fallen hero or summon and a free tile: if nobody can be healed and no tile beside the caster
    /// is free, a fallen hero alone is not enough.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles)
    {
        // The selectors need entities to be counted, but nothing is being cast yet, so the caster
        // fills all the unit roles. That way the check can use the very selectors that
        // ExecuteBehaviour uses.
        var entities = new AbilityEntities(
            caster: caster, actor: caster, target: caster, owner: caster, casterTile: casterTiles.Count > 0 ? casterTiles[0] : null, casterTiles: casterTiles,
            targetTiles: casterTiles);
        var canHeal = GetHealTargets().Count(entities) > 0;
        var canResurrect = (GetPossibleResurrectHeroTargets() + GetPossibleResurrectSummonTargets()).Count(entities) > 0 && GetResurrectTiles().Count(entities) > 0;
        return canHeal || canResurrect ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Heroes and summons are drawn apart, so each kind has its own limit: with 1 and 2
        // allowed, five fallen summons still bring 2 and take no hero's place.
        var returning = DSL.PickRandomly(GetPossibleResurrectHeroTargets(), Constant(Const.nrOfHeroes))
            + DSL.PickRandomly(GetPossibleResurrectSummonTargets(), Constant(Const.nrOfSummons));
        // The heal comes first, so those brought back beside the caster are not among the healed;
        // their health comes from Var.hp.
        Execute(
            DSL.Heal(DSL.Caster, GetHealTargets(), Variable(Var.hpToHeal, abilityState))
            & DSL.Resurrect(returning, GetResurrectTiles(), Variable(Var.hp, abilityState), HealType.NonMechanical, AbilityType),
            entities);
    }
}

/// <summary>Heals the caster and its friends around, soldiers of the Dominion in their own way.</summary>
public sealed class CombatRestorativesAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsHealable | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public ITargetsSelector HealTargets() => DSL.AdjacentFriends(DSL.Caster, DSL.CasterTile, unique: true) + DSL.Caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Resolved once to a fixed set of units, which both filters below then split.
        var targets = DSL.Get(HealTargets().SelectUniqueUnits(entities));
        // For the Dominion hpToHeal_2 takes the place of hpToHeal and is not added to it, unlike
        // in RevitalizingMalignancyAbility: with 20 and 30 a soldier gets 30 and another friend
        // 20.
        Execute(
            DSL.AtomicGroup(
                GroupType.Ability_Heal,
                DSL.Heal(DSL.Caster, DSL.UnitsWithTrait(targets, UnitTrait.Dominion), Variable(Var.hpToHeal_2, abilityState))
                + DSL.Heal(DSL.Caster, DSL.UnitsWithoutTrait(targets, UnitTrait.Dominion), Variable(Var.hpToHeal, abilityState))),
            entities);
    }
}

/// <summary>Heals like others, and the first time gives a friend more health for good; kin of the caster hit harder, too.</summary>
public sealed class TwistedScience_HealAbility() : AActiveAbility(
    new(
        false, TargetingRange.NormalAttack, RangedBool.IfRangedCaster,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Uses are not limited here. What happens once per friend is the improvement, and the effect
    /// checked in ExecuteBehaviour guards that.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // Comes first because the checks below need a unit to ask.
        if (target == null || target.IsMechanical()) return TargetingRule.TargetIsHealable;
        var isSelf = target.Equals(caster);
        if (!isSelf && target.IsEnemy(caster, State)) return TargetingRule.TargetIsFriendly;
        // A friend without the extra health is valid even when there is nothing to heal; the
        // caster and friends already improved need something to heal. With onlyActive: false an
        // inactive effect counts as well.
        return !isSelf && !target.HasEffect(State, EffectType.TwistedScience_ExtraHp, onlyActive: false)
            || AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true)
            ? TargetingRule.None
            : TargetingRule.TargetIsHealable;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The amount comes from the config of the triggered ability TwistedScience, not from the
        // state of this one.
        var extraHealth = DSL.ConfigVar(TriggeredAbilityType.TwistedScience, DSL.Owner, Var.hp);
        // Besides adding the health effect, this raises current health by the same config value:
        // with 60 left and an hp of 20 it becomes 80. Only Vessikors get the attack effect.
        var improve = DSL.AddDynamicStatModifierEffect(DSL.Target, DSL.Owner, EffectType.TwistedScience_ExtraHp, StatType.Health)
            + DSL.ChangeStat(DSL.Target, new(StatType.Health, StatPart.Current), ChangeStatMode.Add, extraHealth)
            + DSL.If(
                DSL.HasFaction(DSL.Target, UnitFaction.Vessikors),
                DSL.AddDynamicStatModifierEffect(DSL.Target, DSL.Owner, EffectType.TwistedScience_ExtraDmg, StatType.Attack));
        // The effect that improve adds is the one this condition looks for, so a later cast skips
        // straight to the heal. The heal comes second, so it works on health already raised. The
        // caster itself gets only the heal.
        Execute(
            DSL.If(!DSL.HasEffect(DSL.Target, EffectType.TwistedScience_ExtraHp) & !DSL.OwnerIsTarget, improve)
            + DSL.Heal(DSL.Caster, DSL.Target, HealAbility.HealAmount(DSL)),
            entities);
    }
}
