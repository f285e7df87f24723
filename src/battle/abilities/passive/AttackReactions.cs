/*
 * Abilities that answer attacks on the owner or its friends or, in one case, an enemy's move. The
 * stage at which a trigger listens decides what the answer can do: on Pre events it comes before
 * the blow and can strike first or redirect a hit, on Attack and DamageTaken it comes afterwards.
 * Where answers could set each other off, as with counterattacks and handed-on damage, the trigger
 * checks which ability the event came from.
 */
namespace KalnBattle;

// What units do when somebody attacks or hurts them, or a friend beside them.

/// <summary>Strikes back whenever it is attacked, but not against an answer of this kind: two who answer each other would never stop.</summary>
public sealed class AutoCounterAttackAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// Attacks aimed at the owner's tile count as well as those aimed at the owner.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerOrOwnerTileIsTarget & !DSL.AreEqual(DSL.ParentAbility, TriggeredAbilityType.AutoCounterAttack);

    /// <summary>
    /// An attacker that is not a valid target for the owner's normal attack, for instance because
    /// it is too far away, is skipped.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.UseNormalAttack(DSL.Owner, DSL.Actor, AbilityType, options: new() { InvalidTargetPolicy = InvalidTargetPolicy.Skip });
}

public sealed class AutoSummonOnDamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The damage may have killed the owner, and a unit is still spawned.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Spawn(DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.Owner, DSL.One), "default", default);
}

/// <summary>May spoil the ground under the owner.</summary>
public sealed class CloudOfFlies_ContaminationAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Ground that is already contaminated is left out, so the chance is only rolled when there is
    /// something to spoil.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & !DSL.HasEffect(DSL.Tiles(DSL.Owner), EffectType.Contaminated);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Maybe(DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.Owner, DSL.Tiles(DSL.Owner)), Constant(Const.chance));
}

public sealed class CloudOfFlies_DamageReductionAbility() : OwnerEffect(EffectType.CloudOfFlies_DamageReduction);

/// <summary>Each block makes the owner stronger for a round.</summary>
public sealed class VastreelAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & DSL.WasBlock();

    /// <summary>
    /// Only the first block adds the effect. Further blocks raise its level instead of adding a
    /// second one.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.HasEffect(DSL.Owner, EffectType.Vastreel), DSL.IncreaseEffectLevel(DSL.Owner, EffectType.Vastreel),
        DSL.AddEffect(EffectType.Vastreel, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.TurnsFromRounds(1)));
}

/// <summary>Every other hit on a friend beside the owner hits the owner instead.</summary>
public sealed class DrawFireAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override bool AllowInAtomicMode => true;

    /// <summary>Hits count from 0.</summary>
    private static int GetMinHitIndexToTransfer() => 1;

    /// <summary>
    /// Of five hits with the indexes 0 to 4, the owner takes 1 and 3, and the friend keeps 0, 2 and
    /// 4. The caster must be an enemy of the friend, so hits from their own side are not
    /// redirected.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreAttackDamageHit, ownerNeedsToBeAlive: false) & !DSL.OwnerIsTarget & DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable) & DSL.AreEnemies(DSL.Caster, DSL.Target)
        & DSL.AmountIsOdd(DSL.CurrentHitIndex());

    /// <summary>
    /// The tag is true only for index 1, the first hit that can be transferred. If the trigger is
    /// changed to take other hits, GetMinHitIndexToTransfer has to change with it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Attack_Is_First_Hit, DSL.AmountIsEqual(DSL.CurrentHitIndex(), DSL.Direct(GetMinHitIndexToTransfer())))
        & DSL.TransferHit(DSL.Caster, DSL.Target, DSL.Owner, AbilityType);
}

/// <summary>
/// A blow that would be too much for a friend hurts the owner, too. One that comes from this ability does not: owners would hand it on to
/// each other without end.
/// </summary>
public sealed class IntegratedCircuitsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreDamageTaken, ownerNeedsToBeAlive: false) & DSL.IsDamageEventOverkilledTarget() & DSL.AreFriends(DSL.Owner, DSL.Target)
        & !DSL.OwnerIsTarget & !DSL.TriggeringAbilityIs(TriggeredAbilityType.IntegratedCircuits);

    /// <summary>
    /// The owner takes the full initial damage, not just the excess: a blow of 30 against a friend
    /// with 10 health costs the owner 30, not 20. InitialDamage must be set, which holds for damage
    /// events; under a trigger without damage, reading it would throw.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, DSL.Direct(entities.InitialDamage!.Value), TriggeredAbilityType.IntegratedCircuits)
        & DSL.Inform(TagKey.Custom_Unit_Id, DSL.Target);
}

/// <summary>Strikes before an enemy does in melee.</summary>
public sealed class MartialSuperiorityAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;
    public override ITargetsSelector GetInitialTarget() => DSL.Actor;

    /// <summary>
    /// Only an attack that does not itself come from another direct-target attack is answered. That
    /// leaves out counterattacks and keeps two owners from answering each other.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & !DSL.IsOwnersTurn() & DSL.IsDirectTargetAttack(DSL.CurrentAbility)
        & !DSL.IsDirectTargetAttack(DSL.ParentAbility) & DSL.OwnerOrOwnerTileIsTarget & DSL.IsMeleeAttack() & DSL.IsMeleePosition();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Actor, MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}

public sealed class MartialSuperiorityAddEffectAbility() : OwnerEffect(EffectType.MartialSuperiority_Visual);

/// <summary>Strikes enemies that leave the owner's side.</summary>
public sealed class MomentShackle_AttackAbility : BaseTriggeredAbility
{
    /// <summary>
    /// A move to the tiles where the enemy already stands does not count. The destination is not
    /// checked for adjacency, so a step to another tile beside the owner is struck too.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.HasEffect(DSL.Owner, EffectType.MomentShackle_Attack) & DSL.AreEnemies(DSL.Owner, DSL.Actor)
        & DSL.IsAdjacent(DSL.Owner, DSL.Actor) & !DSL.AreEquivalent(DSL.TargetTiles, DSL.Tiles(DSL.Actor));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.Target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Piercing), GetHits(), AbilityType);
}

public sealed class ImpossibleFormAbility() : OwnerEffect(EffectType.ImpossibleForm);

/// <summary>Tells of every ninth attack in an enemy turn.</summary>
public sealed class ImpossibleForm_AttackAbility : BaseTriggeredAbility
{
    private const int Interval = 9;

    protected override IAbilityTrigger CreateTrigger()
    {
        // Zero has to be excluded, because 0 modulo 9 is 0 as well. The trigger therefore fires
        // when the count stands at 9, 18 and so on.
        var attacks = DSL.TimesReceivedAttackedThisTurn(DSL.Owner);
        return !DSL.IsOwnersTurn() & DSL.On(EventTriggerType.PreAttack) & DSL.OwnerIsTarget & DSL.AmountIsGreaterThanZero(attacks)
            & DSL.Modulo(attacks, DSL.Direct(Interval), DSL.Zero);
    }

    /// <summary>
    /// Only reports who attacks; the attack itself is not changed here.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Caster_Id, DSL.Caster);
}
