/*
 * Answers attacks on the owner with a strike that comes a turn late. An attack marks the attacking
 * unit; at the start of the owner's turn the tiles under the marked units are marked instead, and
 * the unit marks go. At the owner's next turn start, whoever of its enemies stands on those tiles
 * is struck, so an attacker that has moved off escapes. The classes share no fields and hand over
 * only through the effects TheWildHost_DealtDamage and TheWildHost_Tile.
 */
namespace KalnBattle;

public sealed class TheWildHost_DamageReduceAbility() : OwnerEffect(EffectType.TheWildHost_DmgReduction);

public sealed class TheWildHost_ExtraDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & DSL.AmountIsGreaterThanZero(DSL.TotalDamage);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}

/// <summary>Marks the units that have attacked the owner.</summary>
public sealed class TheWildHost_ReceiveDamage : BaseTriggeredAbility
{
    /// <summary>
    /// Unlike the extra damage above, this does not ask for damage above zero, so a fully absorbed
    /// attack marks the attacker too.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.Attack) & DSL.OwnerIsTarget & DSL.IsUnit(DSL.Actor);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.TheWildHost_DealtDamage, AbilityStateReference, DSL.Caster);
}

/// <summary>Marks the tiles on which the attackers stand at the start of the owner's turn.</summary>
public sealed class TheWildHost_MarkTiles : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Only living units are looked up, so an attacker that has died since leaves no marked
        // tile.
        var attackers = DSL.EntitiesWithEffects(DSL.AllAliveUnits(), [EffectType.TheWildHost_DealtDamage]);
        // The tiles are found through the attackers' marks, so those marks may go only after the
        // tiles have theirs.
        return DSL.AddBondEffect(EffectType.TheWildHost_Tile, AbilityStateReference, DSL.Owner, DSL.Tiles(attackers), DSL.Owner)
            & DSL.RemoveEffect(attackers, EffectType.TheWildHost_DealtDamage);
    }
}

/// <summary>Strikes the enemies on the tiles that were marked a turn ago. It runs before the new tiles are marked.</summary>
public sealed class TheWildHost_AttackAbility : BaseTriggeredAbility
{
    /// <summary>
    /// With the marking first, fresh tiles would be struck and cleared in the same turn, with no
    /// turn to leave them.
    /// </summary>
    public override AbilityPriority Priority => AbilityPriority.Early;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.TheWildHost_Tile]);
        return DSL.AttackWithAbilityDamage(
                DSL.Caster, DSL.Enemies(DSL.Owner, DSL.Units(tiles, unique: true)), MinMaxDamage(abilityState),
                GetDamageProfileOrDefault(DamageProfileType.Projectile), GetHits(), TriggeredAbilityType.TheWildHost)
            & DSL.RemoveEffect(tiles, EffectType.TheWildHost_Tile);
    }
}
