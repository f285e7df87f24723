/*
 * Answers hits, repairs, moves and abilities on the board with damage, healing, effects or new
 * units. The classes share no state: in each, a trigger decides which event counts and for whom,
 * and a behaviour then acts on the caster, target or actor of that event. Damage is passed on with
 * the type of the ability that causes it, and triggers can test that type, as SaviorProtocols does
 * to ignore its own transfers.
 */
namespace KalnBattle;

// What hurts the owner more, and what it takes upon itself.

/// <summary>
/// Takes the damage meant for a hero beside it, sometimes. Not what another one has taken over already: owners would hand it to each other
/// without end.
/// </summary>
public sealed class SaviorProtocolsAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    /// <summary>
    /// Covers only who may be protected: heroes of the Vuo faction on the owner's side, but not the
    /// owner, which cannot take over its own damage. Adjacency is added by the trigger, and the
    /// chance by the behaviour.
    /// </summary>
    public AbilityTrigger TargetIsValidTrigger() =>
        DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.HasFaction(DSL.Target, UnitFaction.Vuo) & DSL.IsHero(DSL.Target) & !DSL.OwnerIsTarget;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreDamageTaken, ownerNeedsToBeAlive: false) & TargetIsValidTrigger()
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any) & !DSL.TriggeringAbilityIs(TriggeredAbilityType.SaviorProtocols);

    /// <summary>
    /// The chance is rolled only after the trigger has matched. If it fails, the damage stays with
    /// the target.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(DSL.Maybe(Constant(Const.chance)), DSL.TransferDamage(DSL.Caster, DSL.Target, DSL.Owner, AbilityType));
}

/// <summary>
/// Makes the owner lose additional health when it is attacked with flame or blast. One of the two
/// profiles is enough, and an attack that has both still costs the amount once, because they are
/// alternatives within a single trigger.
/// </summary>
public sealed class VulnerableToFlameAndBlast_ExtraDamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The target is first resolved to its units without duplicates, and these must be exactly the
    /// owner.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.AreEqual(DSL.Units(DSL.Target, unique: true), DSL.Owner)
        & (DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Flame) | DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Blast));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}

/// <summary>
/// Adds direct damage to melee attacks on the owner, provided that the attack did damage at all:
/// with a total of 0 nothing is added.
/// </summary>
public sealed class VulnerableToMelee_ExtraDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & DSL.IsMeleeAttack() & DSL.AmountIsGreaterThanZero(DSL.TotalDamage);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}

/// <summary>A repair gives the owner's next attacks another hit.</summary>
public sealed class CrackwispField_OnRepairAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitRepaired) & DSL.OwnerIsTarget;

    /// <summary>
    /// The additional hit is left to the effect, which is given for 1 turn.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.CrackwispField_ExtraHit, AbilityStateReference, DSL.Owner, turns: 1);
}

/// <summary>Enemies whose minds reach out near the owner are hurt.</summary>
public sealed class SoulHungerAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Among triggered abilities only ThessikExtraAttack counts, while active abilities are not
    /// told apart. The caster must be an enemy with the Thessik trait within range of the owner.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitActiveAbility)
            | (DSL.On(EventTriggerType.UnitTriggeredAbility) & DSL.TriggeringAbilityIs(TriggeredAbilityType.ThessikExtraAttack)))
        & DSL.HasTrait(DSL.Caster, UnitTrait.Thessik) & DSL.AreEnemies(DSL.Owner, DSL.Caster)
        & DSL.IsInRange(DSL.Caster, DSL.Owner, Constant(Const.range));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Actor, MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}

/// <summary>Strikes summoned enemies that come to its side, and enemies that use abilities there.</summary>
public sealed class SavageKillerAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    /// <summary>Whoever is about to use an ability, which only that event tells.</summary>
    public override ITargetsSelector GetInitialTarget() =>
        DSL.If(DSL.Is(static entities => entities.CurrentAbilityOrEffect?.ActiveAbility != null), DSL.Caster, DSL.Target);

    /// <summary>
    /// Joins two cases that keep the enemy in different places: for an arrival it is the target of
    /// the event, for an ability its caster. GetInitialTarget and CreateBehaviour make the same
    /// distinction, so a new event here may need a change in both.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger()
    {
        var isSummonBeside = DSL.HasTrait(DSL.Target, UnitTrait.Summon) & DSL.IsAdjacent(DSL.Owner, DSL.Target) & DSL.AreEnemies(DSL.Owner, DSL.Target);
        // A unit that replaces another has not arrived. One that becomes targetable counts only if
        // it has neither a previous tile nor a tile from the start of the turn, so a unit that was
        // merely untargetable for a while is not struck.
        var comes = DSL.On(EventTriggerType.UnitAfterMove) | DSL.On(EventTriggerType.UnitDisplaced)
            | (DSL.On(EventTriggerType.UnitAdded) & !DSL.IsReplacedUnit(DSL.Target))
            | (DSL.On(EventTriggerType.UnitBecameTargetable) & !DSL.HasTile(DSL.PreviousTile(DSL.Target)) & !DSL.HasTile(DSL.TurnStartTile(DSL.Target)));
        // Normal attacks, heals and repairs do not provoke the owner, nor do the move of
        // ArmouredMight and the automatic attack of Overwatch.
        var isAbilityBeside = DSL.On(EventTriggerType.PreUnitAbility) & !DSL.IsNormalAttackOrHealOrRepair()
            & !DSL.TriggeringAbilityIs(ActiveAbilityType.ArmouredMight_Move) & !DSL.TriggeringEffectIs(EffectType.Overwatch_AutoAttack)
            & DSL.IsAdjacent(DSL.Caster, DSL.Owner) & DSL.AreEnemies(DSL.Caster, DSL.Owner);
        return (comes & isSummonBeside) | isAbilityBeside;
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, triggerType == EventTriggerType.PreUnitAbility ? DSL.Caster : DSL.Target, MinMaxDamage(abilityState), GetDamageProfile(), GetHits(),
        AbilityType);
}

/// <summary>The pain of a critical hit on the owner is shared out among its broods.</summary>
public sealed class SynapticBacklashAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsTarget & DSL.AttackDamageIsCritical();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The centre is left out, so the owner never receives a share of its own pain.
        var units = DSL.SurroundingUnits(DSL.Owner, Constant(Const.range), unique: true, includeCenter: false);
        // Each has the same share, also when one of them dies of it.
        var sharers = DSL.Cache(
            DSL.UnitsWithIds(DSL.Friends(DSL.Owner, units), Config.GetStringArrayConstant(Const.unitIds) ?? []), matchAbilityEntities: false);
        // Only the damage that reached health counts. For example, with 60 health lost, a dmgPct
        // of 50 and 3 sharers, each takes 30 / 3 = 10.
        var share = DSL.Divide(DSL.PercentageOf(DSL.HealthDamageFromEvent(), Constant(Const.dmgPct)), DSL.Count(sharers));
        return DSL.AttackWithAbilityDamage(DSL.Caster, sharers, share, DamageProfileType.DirectDamage, hits: 1, TriggeredAbilityType.SynapticBacklash);
    }
}

/// <summary>Heals friends beside it as soon as they are hurt.</summary>
public sealed class MedicusVerimontAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Only the first damaging hit of a series counts, so a series of 5 hits on a friend leads to
    /// one heal, not 5. The owner does not react to its own wounds.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.IsFirstDamagingHitInSeries() & DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target) & !DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Target, Variable(Var.hpToHeal, abilityState), new() { Scope = HealScope.UnitMember, RemoveEffects = false });
}

/// <summary>Something crawls out whenever the owner is hit.</summary>
public sealed class OiWatchItAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.AttackHit) & DSL.OwnerIsTarget;

    /// <summary>
    /// One free adjacent tile is picked at random, and the unit's id depends on the level of the
    /// ability. JustSummoned is added before the triggers of the spawn run, so that they can
    /// already see it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.PickRandomly(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner), isSteppable: DSL.True), DSL.One),
        Config.GetStringVariableForLevel(Var.unitToSpawn, abilityState),
        new() { BehaviourBeforeTriggers = DSL.AddEffect(EffectType.JustSummoned, AbilityStateReference, DSL.Target) });
}
