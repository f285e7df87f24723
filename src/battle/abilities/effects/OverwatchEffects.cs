/*
 * Defines strikes that are set off by events: automatic shots at enemies that move, effects that
 * make overwatch available again, and counter attacks. Each class fills in hooks of its base class
 * with triggers, selectors and formulas composed through DSL. When an event matches, the behaviour
 * built for it runs, and the parts of a behaviour joined by & run from left to right. The counter
 * attacks aim at DSL.Caster, the unit whose attack they answer, and most of the rules lie in their
 * GetAttackTrigger.
 */
namespace KalnBattle;

// Effects that let units strike outside their own turn.

/// <summary>The overwatch of shooters: a regular attack on an enemy that ends a move in range, unless it has crept in.</summary>
public sealed class Overwatch_AutoAttackEffect() : RangedAutoAttackEffect(TriggeredAbilityType.OverwatchAutoAttack)
{
    protected override AbilityTrigger AdditionalTriggers() => !DSL.HasEffect(DSL.Target, EffectType.Infiltrate);
    protected override AbilityTrigger AdditionalActivateTrigger() => !DSL.HasEffect(DSL.Owner, EffectType.Pinned);
    public override TargetsSelector TargetExecuteFor() => DSL.Target;
    protected override IAmountFormula GetAutoAttackDamage(IEntity effect) => DSL.StatAmount(DSL.Owner, StatType.Attack);

    /// <summary>
    /// The shot is a regular attack that carries EffectType.Overwatch_AutoAttack, so it keeps the
    /// owner's normal attack rules but stays recognisable as overwatch.
    /// </summary>
    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) => DSL.UseNormalAttack(
        DSL.Owner, DSL.Target, EffectType.Overwatch_AutoAttack, EffectType.Overwatch_AutoAttack, new() { SkipEndTurnFlag = true });
}

/// <summary>More damage from afar after a kill.</summary>
public sealed class InescapableDeathEffect() : AReactivateOverwatchEffect(TriggeredAbilityType.InescapableDeath)
{
    protected override EffectType GetHitReductionEffectType() => EffectType.InescapableDeath_HitsReduction;
    protected override IAmountFormula GetOverwatchExtraDamage(AbilityState abilityState) => Variable(Var.extraDmg);
    protected override AbilityTrigger GetAdditionalExtraDamageTrigger() => DSL.IsRangedAttack();
}

/// <summary>Ready again whenever the owner has finished its turn.</summary>
public sealed class CorranditeGreatsword_StrikeOverwatchingEffect() : AReactivateOverwatchEffect(ActiveAbilityType.CorranditeGreatsword)
{
    protected override EffectType GetHitReductionEffectType() => EffectType.CorranditeGreatsword_StrikeHitReduction;
    protected override IAmountFormula GetOverwatchExtraDamage(AbilityState abilityState) => DSL.Zero;
    protected override IAmountFormula HitReductionValue() => DSL.ConfigVar(ActiveAbilityType.CorranditeGreatsword, DSL.Owner, Var.nrOfHits);

    /// <summary>
    /// At UnitFinishedTurn this reaction replaces the base handling, and other events go to the
    /// base unchanged. OwnerIsActor limits it to the owner's own turn end, so another unit that
    /// finishes does not make the overwatch ready.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.UnitFinishedTurn
            ? React(DSL.OwnerIsActor, DSL.ActivateEffect(DSL.Owner, EffectType.Overwatch_AutoAttack))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}

public sealed class EarlyWarningOverride_ReactivateOverwatchEffect() : AReactivateOverwatchEffect(ActiveAbilityType.EarlyWarningOverride)
{
    protected override EffectType GetHitReductionEffectType() => EffectType.EarlyWarningOverride_HitReduction;
    protected override IAmountFormula GetOverwatchExtraDamage(AbilityState abilityState) => Variable(Var.extraDmg);

    /// <summary>
    /// The | widens what the base accepts: a target killed by the additional hits of
    /// CyclicPulseBlaster counts as well, although those hits are an effect of their own and not
    /// the attack itself.
    /// </summary>
    protected override AbilityTrigger LegitDeathReasons() =>
        base.LegitDeathReasons() | DSL.HasDeathReason(DSL.Target, DamageReason.Ability, EffectType.CyclicPulseBlaster_AdditionalHits);
}

public sealed class FiringPosition_ReactivateOverwatchEffect() : AReactivateOverwatchEffect(TriggeredAbilityType.FiringPosition)
{
    protected override EffectType GetHitReductionEffectType() => EffectType.FiringPosition_HitReduction;
    /// <summary>
    /// Null means that there is no extra damage formula at all, unlike the formula of zero in
    /// CorranditeGreatsword_StrikeOverwatchingEffect.
    /// </summary>
    protected override IAmountFormula? GetOverwatchExtraDamage(AbilityState abilityState) => null;
}

/// <summary>Fires once, when an enemy stops on one of the marked tiles. All of them are free again then.</summary>
public sealed class MacroPlasmaIncinerator_AutoAttackEffect() : BaseEffect(ActiveAbilityType.MacroPlasmaIncinerator)
{
    public override int Priority => 100;
    public override AbilityAttackType AbilityAttackType => AbilityAttackType.DirectTargetAttack;

    /// <summary>
    /// The effect becomes active at the start of a turn that is not the owner's. Other events give
    /// null here, and the reaction to moves is stated in ReactsWhen.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_EffectActivation ? React(!DSL.IsOwnersTurn(), DSL.ActivateEffect(effect)) : null;

    /// <summary>
    /// DSL.Target is the unit that moved. DSL.Tiles covers the ground it stands on, so for a unit
    /// on several tiles one marked tile is enough.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.UnitAfterMove) & !DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.MacroPlasmaIncinerator_Tile]));

    /// <summary>
    /// The effect removes itself before the attack is triggered, which is what limits it to one
    /// shot. The tile marks go last, and only those that came from this owner, so the marks of
    /// another unit stay.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect) & DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.MacroPlasmaIncinerator_Attack)
        & DSL.RemoveEffect(DSL.EffectsFromUnitSource(DSL.Owner, EffectType.MacroPlasmaIncinerator_Tile));
}

/// <summary>
/// Has no behaviour of its own: it is a mark that MacroPlasmaIncinerator_AutoAttackEffect looks up
/// and clears.
/// </summary>
public sealed class MacroPlasmaIncinerator_TileEffect() : NoneEffect(ActiveAbilityType.MacroPlasmaIncinerator);

// Answers to attacks

/// <summary>Shoots back for itself and for friends of its faction beside it, unless an enemy is upon it.</summary>
public sealed class GrimRetribution_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, TriggeredAbilityType.GrimRetribution)
{
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);

    protected override AbilityTrigger GetAttackTrigger()
    {
        var friends = DSL.UnitsFromFaction(DSL.AdjacentFriends(DSL.Owner, unique: true, UnitSelectionType.Any), UnitFaction.Umbrathi, UnitSelectionType.Any);
        // The inner parentheses matter, because & binds tighter than |. Without them an attack on
        // the owner would be answered even out of range, and an attack on a friend even with an
        // enemy adjacent. As written, both conditions hold for either kind of target.
        return !DSL.HasAdjacentEnemies(DSL.Owner, DSL.Tiles(DSL.Owner), includeSteppableOrObjects: false)
            & (DSL.OwnerOrOwnerTileIsTarget | DSL.Contains(friends, DSL.Units(DSL.Target, unique: true, UnitSelectionType.OnlyTargetable)))
            & DSL.IsInAttackRange(DSL.Owner, DSL.Caster);
    }

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        AttackDamage(effect, Config.GetDamageProfile(), Config.GetNumberConstant(Const.nrOfHits));
}

/// <summary>Bites back in melee.</summary>
public sealed class BashorDovozJaws_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, TriggeredAbilityType.BashorDovozJaws)
{
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);
    /// <summary>
    /// There is no range check as in GrimRetribution_CounterAttackEffect, since the trigger accepts
    /// melee attacks only.
    /// </summary>
    protected override AbilityTrigger GetAttackTrigger() => DSL.OwnerOrOwnerTileIsTarget & DSL.IsMeleeAttack();

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        AttackDamage(effect, Config.GetDamageProfile(), Config.GetNumberConstant(Const.nrOfHits));
}

/// <summary>Is faster than a regular attack in melee, once a round.</summary>
public sealed class TanglithNet_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerRound, TriggeredAbilityType.TanglithNet)
{
    /// <summary>
    /// Puts the answer before the attack that provokes it, so the attacker takes the damage first.
    /// </summary>
    protected override bool IsPreAttack => true;
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);
    /// <summary>
    /// IsNormalAttack narrows this further than the melee check: a melee strike that comes from an
    /// ability is not answered.
    /// </summary>
    protected override AbilityTrigger GetAttackTrigger() => DSL.OwnerOrOwnerTileIsTarget & DSL.IsMeleeAttack() & DSL.IsNormalAttack();

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        AttackDamage(effect, Config.GetDamageProfile(), Config.GetNumberConstant(Const.nrOfHits));
}

/// <summary>Answers every attack on itself, and on friends of its faction beside it, with its own, as long as no enemy is upon it.</summary>
public sealed class WarConstruct_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Both, ActivationFrequency.Automatic, ActiveAbilityType.WarConstruct)
{
    /// <summary>
    /// Keeps the whole effect inactive while an enemy is adjacent, and GetAttackTrigger tests for
    /// adjacent enemies again when an attack comes.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsZero(DSL.AdjacentEnemies(DSL.Owner, unique: true));
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;

    protected override AbilityTrigger GetAttackTrigger()
    {
        var friends = DSL.UnitsFromFaction(DSL.AdjacentFriends(DSL.Owner, unique: true, UnitSelectionType.Any), UnitFaction.Sylvarin, UnitSelectionType.Any);
        // Only Sylvarin friends directly beside the owner are covered. An attack on a friend two
        // tiles away, or on an adjacent friend of another faction, gets no answer, even with the
        // attacker in range.
        return !DSL.HasAdjacentEnemies(DSL.Owner, DSL.Tiles(DSL.Owner), includeSteppableOrObjects: false)
            & (DSL.OwnerIsTarget | DSL.Contains(friends, DSL.Target)) & DSL.IsInAttackRange(DSL.Owner, DSL.Caster);
    }

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.UseNormalAttack(DSL.Owner, DSL.Caster, EffectType.WarConstruct_CounterAttack);

    /// <summary>
    /// GetAttackBehaviour above goes through UseNormalAttack and does not ask for this amount. A
    /// change that makes it use AttackDamage, as the other counter attacks do, needs a real formula
    /// here first.
    /// </summary>
    protected override IAmountFormula GetDamage(IEntity effect) => throw new NotSupportedException("It deals the damage of the regular attack");
}
