
namespace KalnBattle;

// Abilities of a few lines, sorted by name. All others have a file of their own.

/// <summary>The targets of a barrel, with the damage that they take.</summary>
/// <param name="Target">The tile at which the barrel breaks.</param>
/// <param name="AdjacentDrunkTargets">Drunk units next to it, which take no damage.</param>
public readonly record struct BarrelOfBrewTargets(
    TargetsSelector Target, TargetsSelector AdjacentDmgTargets, TargetsSelector AdjacentDrunkTargets, IAmountFormula TargetDmg, IAmountFormula AdjacentDmg,
    IAmountFormula AdjacentDrunkIncrease);

/// <summary>Strikes the target's friends next to it, too.</summary>
public sealed class BlisteringAssault_NormalAttackAbility : Brem_NormalBossAttackAbility
{
    protected override TargetsSelector GetTarget() => DSL.Target + DSL.AdjacentFriends(DSL.Target, unique: true);
}

public sealed class BossBreathDarknessAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.Darkness;
}

public sealed class BossBreathFireAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.Fire;
}

public sealed class BossBreathIceAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.Ice;
}

public sealed class BossBreathSpiderAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.SpiderWeb;
}

public class Brem_NormalAttackAbility()
    : ABrem_NormalAttackAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.DirectTargetAttack);

/// <summary>The regular attack of a boss. It can also strike enemies for which the boss has no weapon.</summary>
public class Brem_NormalBossAttackAbility()
    : ABrem_NormalAttackAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack);

/// <summary>Jumps from each enemy that it has hit to adjacent ones, and hits each enemy once.</summary>
public sealed class ChainLightningAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.ChainAbilityDamage(
        DSL.Target, hit => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(hit, unique: true)), Variable(Var.maxAdjacentTargets, abilityState),
        MinMaxDamage(abilityState), AbilityType, damageType: DamageType.Magical, chainOptions: new() { SelectNextTargetBeforeExecutingTheLast = true });
}

/// <summary>A regular attack whose range type is configured.</summary>
public sealed class DevourAttackAbility : NormalAttackAbility
{
    public override AttackRangeType GetAttackRangeType() => Config.AttackRangeType;
}

/// <summary>Attacks the target, and forces it to attack only the caster from then on.</summary>
public sealed class DuelAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AddBondEffect(EffectType.Duel_Taunt, AbilityStateReference, DSL.Caster, DSL.Target, DSL.Caster)
        & DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true });
}

/// <summary>Kills the caster. The damage comes from the abilities that react to this death.</summary>
public sealed class FloatingDeath_NormalAttackAbility() : ABrem_NormalAttackAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.IfRangedCaster, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(DSL.Kill(DSL.Owner, DSL.Owner), entities);
}

public sealed class NormalBossAttackAbility : NormalAttackAbility
{
    /// <summary>The enemies next to the boss.</summary>
    public TargetsSelector PossibleTargets() => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.UnitFeetTiles, unique: true));
}

/// <summary>Removes all tile effects from the current player's spawn points.</summary>
public sealed class OceanWaveAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.RemoveEffect(DSL.SpawnPointTilesOfPlayer(DSL.CurrentPlayer()), replaceableEffectType: ReplaceableEffectType.TileEffect);
}

/// <summary>Hits with the configured damage instead of the caster's attack.</summary>
public sealed class ParthianArrowAttackAbility : NormalAttackAbility
{
    public override IAmountFormula AttackAmount(AbilityState abilityState) => DmgDamage(abilityState);
}

/// <summary>From a distance, also hits a unit behind the target.</summary>
public sealed class Phantyx_NormalAttackAbility : Brem_NormalAttackAbility
{
    protected override AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) =>
        DSL.If(DSL.IsRangedAttack(), Strike(PhantyxAbility.GetUnitBehindTarget(DSL, useRandomness: true), MinMaxDamage(abilityState)));
}

/// <summary>Hits the target, which can't move as long as the caster is next to it.</summary>
public sealed class PinDownAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        AddBondToCaster(EffectType.PinDown_BlockMovement, DSL.Target, DSL.Direct(2))
        & DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DmgDamage(abilityState), AbilityType);
}

public sealed class RandomAttackAbility : NormalAttackAbility;

/// <summary>In melee, also hits the enemies next to both target and caster.</summary>
public sealed class RighteousRepugnance_NormalAttackAbility() : SweepingAttack(TriggeredAbilityType.RighteousRepugnance)
{
    protected override bool Sweeps(WeaponProfile weapon) => weapon.IsMelee;
    protected override AbilityTrigger StrikesTargetAgain => DSL.IsMeleePosition();
    protected override TargetsSelector GetAdditionalTargets(WeaponProfile weapon) => RighteousRepugnanceAbility.GetAdditionalTargets(DSL);
}

/// <summary>Hits all enemies next to the caster.</summary>
public sealed class RurevaVoDazazerAbility() : ADeprecatedActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        Hit(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Caster, unique: true)), DmgDamage(abilityState));
}

public sealed class SlashingDiveAbility : DiveAttackAbilityBase;

public sealed class StoopingFalconAbility : DiveAttackAbilityBase
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
}

public sealed class TargetingProtocolsAbility()
    : AAnnihilatorBeamAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(AddBondToCaster(EffectType.TargetingProtocols_PendingAttack, SelectTargetTiles(abilityState)), entities);
}

/// <summary>Does nothing. Its range is that of a regular attack.</summary>
public sealed class TestAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Nothing();
}

/// <summary>Kills the target so that it can't be revived.</summary>
public sealed class TestDirectForceOverkillAbility()
    : ADeprecatedActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AtomicGroup(DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForClearTile()));
}

/// <summary>Kills the target without damage.</summary>
public sealed class TestDirectKillAbility() : ADeprecatedActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AtomicGroup(DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForDirectKill()));
}

/// <summary>Attacks twice, even when the first attack kills.</summary>
public sealed class TestDoubleMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten) + Strike(DSL.Target, Ten);
}

/// <summary>Deals 10 ability damage to an adjacent target.</summary>
public sealed class TestMeleeAbilityDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => StrikeWithAbility(DSL.Target, Ten, DSL.One);
}

/// <summary>Deals 10 attack damage with each hit to an adjacent target.</summary>
public sealed class TestMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

/// <summary>Deals 10 ability damage to a target in range.</summary>
public sealed class TestRangedAbilityDamageAbility() : TestAttack(TargetingOptions.DefaultAbilityDamageOptions, AttackRangeType.Ranged)
{
    protected override AbilityBehaviour CreateAttack() => StrikeWithAbility(DSL.Target, Ten, DSL.One);
}

/// <summary>Deals 10 attack damage with each hit to a target in range.</summary>
public sealed class TestRangedAttackDamageAbility() : TestAttack(TargetingOptions.DefaultAttackDamageOptions, AttackRangeType.Ranged)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

/// <summary>Spawns a unit with the id "default".</summary>
public sealed class TestSummonAbility() : ADeprecatedActiveAbility(TargetingOptions.AnyTileTargetingOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Spawn(
        DSL.Caster, DSL.EmptyOrHasSteppableUnit(DSL.Target), "default",
        SpawnUnitOptions.WithStatsFromConfig(Config, abilityState) with { OverrideType = UnitOverrideType.Summon });
}

/// <summary>Hits the target, and then its friends next to it.</summary>
public sealed class TestTargetAndAdjacentAttack() : TestAttack(TargetingOptions.BremMeleeAttackOptions)
{
    protected override AbilityBehaviour CreateAttack() =>
        Strike(DSL.Target, Ten, DSL.One) & Strike(DSL.AdjacentFriends(DSL.Target, unique: true), Ten, DSL.One);
}

/// <summary>Deals 10 damage with each hit to the unit on a tile.</summary>
public sealed class TestTileAttack() : TestAttack(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit), AttackRangeType.Ranged)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

public sealed class TheWrathOfUlveshUnleashedAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.TheWrathOfUlveshUnleashed_PendingAttack, DSL.Caster) & AddEffect(EffectType.TheWrathOfUlveshUnleashed_PendingTarget, DSL.Caster),
        entities);
}

/// <summary>A regular attack without the penalty for ranged units in melee.</summary>
public sealed class TovrenHalsk_NormalAttackAbility() : ABrem_NormalAttackAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack);

public sealed class ValkyrieStrikeAbility() : AActiveAbility(TargetingOptions.AnyTileTargetingOptions, AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddBondToCaster(EffectType.ValkyrieStrike_Effect, DSL.Target)
        & AddBondToCaster(EffectType.ValkyrieStrike_PendingTarget, DSL.SurroundingTiles(DSL.Target, includeCenter: false)),
        entities);
}

/// <summary>Starts a firestorm around the caster. Its circle gets smaller from turn to turn.</summary>
public sealed class ZavrithsFirestormAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.ZavrithsFirestormFirstCircle, DSL.MainTileOfUnits(DSL.Owner), DSL.TurnsUntilEndOfCurrentPlayersNextTurn()), entities);
}
