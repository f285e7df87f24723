/*
 * Builds abilities that push, pull, bind, cage or taunt enemies. Each class gives its targeting
 * options to the base constructor and returns a chain of DSL steps from CreateBehaviour, whose
 * selectors are resolved only while the chain runs. Chains that displace the target therefore
 * cache its tiles first, so that later steps still mean the place where it stood.
 */
namespace KalnBattle;

// Abilities that hold enemies where they are, or move them.

/// <summary>Rides the target down and takes its place, if it can be pushed away.</summary>
public sealed class NobleChargeAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.CasterCanMove), AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // After the push, DSL.Tiles(DSL.Target) would give the new place of the target. The cache
        // keeps the old one, which is where the caster wants to go.
        var tiles = DSL.Cache(DSL.Tiles(DSL.Target));
        var units = DSL.Units(tiles, unique: true);
        // Dead units are removed before the move, since a body could keep the tile occupied. If
        // the target survives and could not be pushed, CanAddUnit leaves no tile and the caster
        // stays where it is.
        return DSL.AttackWithAttackDamage(DSL.Caster, units, DmgDamage(abilityState), AbilityType) & DSL.PushUnit(DSL.Caster, units)
            & DSL.Kill(DSL.Caster, DSL.DeadUnits(tiles)) & DSL.MoveUnit(DSL.Caster, DSL.First(DSL.CanAddUnit(tiles), 1));
    }
}

/// <summary>The target cannot move as long as the caster is beside it.</summary>
public sealed class PinDownAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The bond is laid before the attack, so the target is already held when the blow lands.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        AddBondToCaster(EffectType.PinDown_BlockMovement, DSL.Target, DSL.Direct(2))
        & DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DmgDamage(abilityState), AbilityType);
}

/// <summary>Provokes the target to strike at the caster's shell, after which it can do nothing for a while.</summary>
public sealed class ProvokingSnapAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // ReadyToShellUp is active only while the target strikes back. Incapacitated has to come
        // last, because the target must still be able to make that strike.
        var provocation = DSL.ActivateEffect(DSL.Owner, EffectType.ReadyToShellUp)
            & DSL.UseNormalAttack(DSL.Target, DSL.Caster, AbilityType, options: new() { SkipEndTurnFlag = true })
            & DSL.DeactivateEffect(DSL.Owner, EffectType.ReadyToShellUp)
            & DSL.AddEffect(EffectType.Incapacitated, AbilityStateReference, DSL.Target, 2);
        // The provocation needs both units alive and the target still on the tiles where it was
        // targeted. A target that the first attack has killed or displaced does not strike back.
        return DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType)
            & DSL.If(
                DSL.IsAlive(DSL.Caster) & DSL.IsAlive(DSL.Target) & DSL.AreEqual(DSL.Tiles(DSL.Target), (ITargetsSelector)DSL.TargetTiles), provocation);
    }
}

/// <summary>
/// Hits an enemy at range and then pulls it. Both steps go to the units on the cached tiles, not to
/// DSL.Target directly.
/// </summary>
public sealed class RopeHookAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsAtRange),
    AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var units = DSL.Units(DSL.Cache(DSL.Tiles(DSL.Target)), unique: true);
        return DSL.AttackWithAttackDamage(DSL.Caster, units, DmgDamage(abilityState), AbilityType) + DSL.PullUnit(DSL.Caster, units);
    }
}

/// <summary>Nobody can be in two cages.</summary>
public sealed class GlimbrassCageAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    /// <summary>
    /// The returned rule names the reason for refusal, so a target that already has an enemy shield
    /// is rejected. A null target passes this check, as the comparison with true is then false.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.HasEnemyShield() == true ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AddEffect(EffectType.GlimbrassCage_Effect, AbilityStateReference, DSL.Target, 4);
}

/// <summary>Draws the attacks of all enemies beside it onto its shield.</summary>
public sealed class TauntAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyAdjacentOptions, AbilityAttackType.Others)
{
    public TargetsSelector AdjacentEnemies() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true);
    public TargetsSelector AdjacentEnemiesWithUsedAbility() => DSL.UnitsWithUsedAbility(AdjacentEnemies());
    /// <summary>
    /// Together with the used ones this makes up all adjacent enemies, and no unit is in both
    /// groups.
    /// </summary>
    public TargetsSelector AdjacentEnemiesWithUnusedAbility() => AdjacentEnemies() - AdjacentEnemiesWithUsedAbility();

    /// <summary>
    /// The bond takes in all adjacent enemies, whether or not they have used their ability.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        AddBondToCaster(EffectType.Taunted_OnlySpecificTargets, AdjacentEnemies(), DSL.Direct(2))
        & DSL.CreateShield(DSL.Caster, Variable(Var.shieldHp, abilityState), friendly: true);
}
