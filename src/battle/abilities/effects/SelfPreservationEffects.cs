/*
 * Lets units answer an attack or a hit: they move away, take less damage, raise a shield or keep a
 * minimum of health. Triggers joined with & say when an effect is active or reacts, and behaviours
 * joined with & say what it then does. Several effects are armed before the hit and switch
 * themselves off in their own reaction, so one arming serves one hit. The two ShiftingSands
 * effects share their conditions through static methods, and ReadyToShellUpEffect hands over to
 * ShelledUpEffect by adding it.
 */
using KalnCore;

namespace KalnBattle;

// How units save their skin when they are hit: they step back, ride away, hide in a shell or do not die of it.

/// <summary>Steps to the free tile farthest from whoever has hurt the owner.</summary>
public sealed class FearOfDeathEffect : BaseEffect
{
    public override int Priority => -1000;

    /// <summary>
    /// The hit may have killed the owner, and an owner that cannot move has no step to make, so
    /// both are checked first.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.PostDamageTaken) & DSL.OwnerIsAlive() & DSL.OwnerIsTarget & DSL.CanMove(DSL.Owner);

    /// <summary>
    /// The adjacent tiles that can take a unit are sorted by distance from the caster's tile, and
    /// the last one is used. With free tiles at distances 1 and 3, the owner steps to the one at 3.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.MoveUnit(DSL.Owner, DSL.Last(DSL.SortByDistance(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), DSL.CasterTile), 1));
}

/// <summary>In the turns of others, a melee attack does half the harm, and the owner rides off and shoots back. Once in a turn.</summary>
public sealed class ParthianArrowAttackEffect()
    : PlayerTurnEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, TriggeredAbilityType.ParthianArrow)
{
    public override int Priority => -1000;

    /// <summary>
    /// Taken alone, the 50 percent decrease turns 30 damage into 15. The limits on turns and
    /// frequency are not in this condition, but come from the arguments to the base class.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentDecrease(DSL.IsMeleeAttack() & DSL.OwnerIsTarget, DSL.Direct(50), DSL.Owner, TriggeredAbilityType.ParthianArrow);

    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.IsMeleeAttack() & DSL.OwnerIsAlive() & DSL.OwnerIsTarget;

    /// <summary>
    /// The AI chooses the move with the scoring from GetAwayFrom. Deactivation comes after the
    /// ride, so that a second melee hit in the same turn finds the effect switched off.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.PerformAIAbility(
            DSL.Owner, ActiveAbilityType.ParthianArrowAttack, allowOnlyMove: false, Config.GetNumberConstant(Const.maxMov), DSL.Caster,
            units => GetAwayFrom(units.UtilityEntity))
        & DSL.DeactivateEffect(effect);

    /// <summary>
    /// Puts three utilities in one bucket: only the attacker as target, no move next to enemies,
    /// and a preference for distance from the attacker. The last one needs Init before it is used.
    /// It gets just State, Query and DSL, and the other four arguments are null, so it must not
    /// come to depend on them here.
    /// </summary>
    private UtilityDefinition GetAwayFrom(IEntity attacker)
    {
        var awayFromAttacker = new PreferMovementAwayFromTargetUtility(attacker);
        awayFromAttacker.Init(new(State, Query, DSL, null!, null!, null!, null!), []);
        return new([new UtilityBucket([
            new(new OnlyCertainTargetUtility(attacker, takeDirectly: false)), new(UtilityType.NoMovementToTileWithAdjacentEnemies), new(awayFromAttacker),
        ])]);
    }
}

/// <summary>The first hit in each turn of others does less harm and throws the owner onto a tile beside it, if one is free.</summary>
public sealed class ShiftingSandsEffect() : BonusEffect(TriggeredAbilityType.ShiftingSands)
{
    /// <summary>What can switch the effects on and off.</summary>
    public static readonly OrderedSet<EventTriggerType> TRIGGERS =
        [EventTriggerType.TurnStart_EffectActivation, EventTriggerType.AbilityInit, EventTriggerType.UnitRemoved, EventTriggerType.UnitPositionChanged_1];

    /// <summary>
    /// The condition for activation and the move itself use this same selection, so the effect is
    /// not armed by a tile that the move would not accept. The owner's own tile is left out.
    /// </summary>
    public static TargetsSelector MovableSurroundingTiles(DSLFactory dsl) => dsl.SurroundingTiles(dsl.Owner, includeCenter: false, 1, onlyMovable: true);

    /// <summary>
    /// With no movable tile around the owner, the count 0 is below 1 and the effect stays off, so
    /// the owner then gets no damage reduction either.
    /// </summary>
    public static AbilityTrigger ShouldBeActiveTrigger(DSLFactory dsl) =>
        !dsl.IsOwnersTurn() & dsl.OwnerIsAlive() & !dsl.HasBeenAttackedThisTurn(dsl.Owner)
        & dsl.AmountIsEqualOrGreater(MovableSurroundingTiles(dsl), dsl.One);

    /// <summary>
    /// Both ShiftingSands effects react to this trigger, so the same hit uses up both.
    /// </summary>
    public static AbilityTrigger ActionAbilityTrigger(DSLFactory dsl) => dsl.On(EventTriggerType.DamageTaken) & dsl.OwnerIsTarget;

    /// <summary>Switches an effect to what the condition says now.</summary>
    internal static List<ITriggeredAbility> Switch(DSLFactory dsl, IEntity effect, AbilityTrigger shouldBeActive) =>
        [dsl.Triggered(shouldBeActive, dsl.ActivateEffect(effect)), dsl.Triggered(!shouldBeActive, dsl.DeactivateEffect(effect))];

    protected override AbilityTrigger ActiveWhen => ShouldBeActiveTrigger(DSL);

    /// <summary>
    /// Switch returns two opposite conditions, of which one holds, so each listed event sets the
    /// effect to on or off. Other events add nothing.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        TRIGGERS.Contains(triggerType) ? Switch(DSL, effect, ActiveWhen) : null;

    protected override EffectBonus? AttackDamage => PercentLess(Constant(Const.defensePct), OwnerIsAttacked);

    protected override AbilityTrigger ReactsWhen => ActionAbilityTrigger(DSL);

    /// <summary>
    /// One tile is picked at random. The effect is switched off after the move, which limits it to
    /// a single hit.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.MoveUnit(DSL.Owner, DSL.PickRandomly(MovableSurroundingTiles(DSL), 1), new() { MovementAbility = TriggeredAbilityType.ShiftingSandsMovement })
        & DSL.DeactivateEffect(effect);
}

/// <summary>That hit leaves the owner some health, if it had more before.</summary>
public sealed class ShiftingSandsMinimumEffect() : BaseEffect(TriggeredAbilityType.ShiftingSands)
{
    /// <summary>
    /// The comparison is strict: with a minimum of 10, an owner on 11 health is protected and an
    /// owner on 10 is not.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        ShiftingSandsEffect.ShouldBeActiveTrigger(DSL) & DSL.AmountIsGreater(DSL.StatAmount(DSL.Owner, StatType.Health), Variable(Var.minHp));

    /// <summary>
    /// This condition also reads the owner's health, so a change of health must switch the effect
    /// as well as the shared events.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.HealthChanged || ShiftingSandsEffect.TRIGGERS.Contains(triggerType)
            ? ShiftingSandsEffect.Switch(DSL, effect, ActiveWhen)
            : null;

    /// <summary>
    /// The minimum holds from activation until RevertInternal sets it back to null.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<HealthComponent>().MinimumValue = Config.GetVariableForLevel(Var.minHp, GetAbilityState(effect));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => target.GetComponent<HealthComponent>().MinimumValue = null;

    protected override AbilityTrigger ReactsWhen => ShiftingSandsEffect.ActionAbilityTrigger(DSL);

    /// <summary>
    /// There is nothing to do but disarm: the minimum has already done its work when the damage is
    /// taken.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DeactivateEffect(effect);
}

/// <summary>The first attack in an enemy turn leaves the owner a share of the health that it has.</summary>
public sealed class HypersensoryAbilities_MinimalHealthEffect() : BaseEffect(TriggeredAbilityType.HypersensoryAbilities)
{
    protected override AbilityTrigger ActiveWhen =>
        DSL.IsEnemyTurn(DSL.Owner) & !DSL.HasBeenAttackedAmountThisTurnIsEqualOrGreater(DSL.Owner, DSL.One);

    /// <summary>
    /// With 50 health and 25 percent, the share is 12.5, which rounds to the even number 12. The
    /// cap at health - 1 keeps the minimum below the current health: with 40 health and 100 percent
    /// it is 39, and with 1 health it is 0.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var health = owner.GetStat(StatType.Health, StatPart.Current);
        var share = Math.Round(health * (decimal)Config.GetVariableForLevel(Var.hpPct, GetAbilityState(effect)) / 100, MidpointRounding.ToEven);
        target.GetComponent<HealthComponent>().MinimumValue = Math.Min((int)share, health - 1);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => target.GetComponent<HealthComponent>().MinimumValue = null;
}

/// <summary>Armed in the turns of others: when it is hurt, the owner draws back into its shell.</summary>
public sealed class ReadyToShellUpEffect() : BaseEffect(TriggeredAbilityType.ShellUp, hasAutomaticActivation: false)
{
    /// <summary>
    /// There is no automatic activation, so the start of a turn arms the effect in the turns of
    /// others and disarms it in the owner's own.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_EffectActivation
            ? [DSL.Triggered(!DSL.IsOwnersTurn(), DSL.ActivateEffect(effect)), DSL.Triggered(DSL.IsOwnersTurn(), DSL.DeactivateEffect(effect))]
            : null;

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsTarget;

    /// <summary>
    /// The new effect gets a reference to this effect's ability state, from which it reads its
    /// shield strength. The last amount is 2 if the hit falls in the owner's own turn, and 1
    /// otherwise.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddEffect(
            EffectType.ShelledUp, DSL.Direct(GetAbilityStateReference(effect)), DSL.Caster, DSL.Target, DSL.ConditionalAmount(DSL.IsOwnersTurn(), 2, 1))
        & DSL.DeactivateEffect(effect);
}

/// <summary>A shield that lasts as long as the effect. The effect ends with it, too.</summary>
public sealed class ShelledUpEffect() : BaseEffect(TriggeredAbilityType.ShellUp)
{
    /// <summary>
    /// The target is disarmed before the shield is made, so that a hit on the shell does not add
    /// another one. The shield carries the id of the effect, by which RevertInternal finds it.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ExecuteBehaviour(DSL.DeactivateEffect(DSL.Entity(target), EffectType.ReadyToShellUp), owner, target, effect);
        OperationProcessor.CreateShield(
            target, Config.GetVariableForLevel(Var.shieldHp, GetAbilityState(effect)), friendly: true, keep: null, effect.Id, source: null,
            combineAmount: false);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.DestroyShield(target, effect.Id);

    protected override AbilityTrigger ReactsWhen => OwnersShieldIsGone(DSL);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);

    /// <summary>
    /// This reads the owner's Shield stat after the change. A hit that takes it from 30 to 10
    /// leaves the effect in place, and one that takes it to 0 removes it.
    /// </summary>
    internal static AbilityTrigger OwnersShieldIsGone(DSLFactory dsl) =>
        dsl.On(EventTriggerType.ShieldChanged) & dsl.OwnerIsActor & dsl.AmountIsEqual(dsl.StatAmount(dsl.Owner, StatType.Shield), dsl.Zero);
}
