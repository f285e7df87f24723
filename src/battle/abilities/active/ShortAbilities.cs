
namespace KalnBattle;

// Whoever takes a few lines, by name. All others have a file of their own.

/// <summary>Whom a barrel hits where, and how hard.</summary>
/// <param name="Target">Where it breaks.</param>
/// <param name="AdjacentDrunkTargets">Take no damage.</param>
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

/// <summary>Bosses may strike at enemies for whom they have no weapon.</summary>
public class Brem_NormalBossAttackAbility()
    : ABrem_NormalAttackAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack);

/// <summary>Jumps to enemies next to any that it has hit, to each once.</summary>
public sealed class ChainLightningAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.ChainAbilityDamage(
        DSL.Target, hit => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(hit, unique: true)), Variable(Var.maxAdjacentTargets, abilityState),
        MinMaxDamage(abilityState), AbilityType, damageType: DamageType.Magical, chainOptions: new() { SelectNextTargetBeforeExecutingTheLast = true });
}

/// <summary>Counts as a regular attack.</summary>
public sealed class DevourAttackAbility : NormalAttackAbility
{
    public override AttackRangeType GetAttackRangeType() => Config.AttackRangeType;
}

/// <summary>The target must deal with the caster first, which attacks it at once.</summary>
public sealed class DuelAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AddBondEffect(EffectType.Duel_Taunt, AbilityStateReference, DSL.Caster, DSL.Target, DSL.Caster)
        & DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true });
}

/// <summary>Destroys itself. What its death does is the attack.</summary>
public sealed class FloatingDeath_NormalAttackAbility() : ABrem_NormalAttackAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.IfRangedCaster, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(DSL.Kill(DSL.Owner, DSL.Owner), entities);
}

public sealed class NormalBossAttackAbility : NormalAttackAbility
{
    /// <summary>Enemies next to the boss.</summary>
    public TargetsSelector PossibleTargets() => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.UnitFeetTiles, unique: true));
}

/// <summary>Washes everything off the tiles where the current player's units arrive.</summary>
public sealed class OceanWaveAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.RemoveEffect(DSL.SpawnPointTilesOfPlayer(DSL.CurrentPlayer()), replaceableEffectType: ReplaceableEffectType.TileEffect);
}

/// <summary>Hits with a damage of its own, whatever the caster's attack.</summary>
public sealed class ParthianArrowAttackAbility : NormalAttackAbility
{
    public override IAmountFormula AttackAmount(AbilityState abilityState) => DmgDamage(abilityState);
}

/// <summary>From afar it also hits a unit behind the target.</summary>
public sealed class Phantyx_NormalAttackAbility : Brem_NormalAttackAbility
{
    protected override AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) =>
        DSL.If(DSL.IsRangedAttack(), Strike(PhantyxAbility.GetUnitBehindTarget(DSL, useRandomness: true), MinMaxDamage(abilityState)));
}

/// <summary>The target cannot move as long as the caster is beside it.</summary>
public sealed class PinDownAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        AddBondToCaster(EffectType.PinDown_BlockMovement, DSL.Target, DSL.Direct(2))
        & DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DmgDamage(abilityState), AbilityType);
}

public sealed class RandomAttackAbility : NormalAttackAbility;

/// <summary>In melee it also hits enemies next to both.</summary>
public sealed class RighteousRepugnance_NormalAttackAbility() : SweepingAttack(TriggeredAbilityType.RighteousRepugnance)
{
    protected override bool Sweeps(WeaponProfile weapon) => weapon.IsMelee;
    protected override AbilityTrigger StrikesTargetAgain => DSL.IsMeleePosition();
    protected override TargetsSelector GetAdditionalTargets(WeaponProfile weapon) => RighteousRepugnanceAbility.GetAdditionalTargets(DSL);
}

/// <summary>Hits everybody next to the caster.</summary>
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

/// <summary>Does nothing, with the reach of a weapon.</summary>
public sealed class TestAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Nothing();
}

/// <summary>Leaves nothing to bring back.</summary>
public sealed class TestDirectForceOverkillAbility()
    : ADeprecatedActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AtomicGroup(DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForClearTile()));
}

/// <summary>Kills without damage.</summary>
public sealed class TestDirectKillAbility() : ADeprecatedActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AtomicGroup(DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForDirectKill()));
}

/// <summary>Two attacks, even when the first one kills.</summary>
public sealed class TestDoubleMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten) + Strike(DSL.Target, Ten);
}

/// <summary>Ability damage of 10 next to the caster.</summary>
public sealed class TestMeleeAbilityDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => StrikeWithAbility(DSL.Target, Ten, DSL.One);
}

/// <summary>Hits of 10 from next to the target.</summary>
public sealed class TestMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

/// <summary>Ability damage of 10 from afar.</summary>
public sealed class TestRangedAbilityDamageAbility() : TestAttack(TargetingOptions.DefaultAbilityDamageOptions, AttackRangeType.Ranged)
{
    protected override AbilityBehaviour CreateAttack() => StrikeWithAbility(DSL.Target, Ten, DSL.One);
}

/// <summary>Hits of 10 from afar.</summary>
public sealed class TestRangedAttackDamageAbility() : TestAttack(TargetingOptions.DefaultAttackDamageOptions, AttackRangeType.Ranged)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

/// <summary>Brings a unit called "default".</summary>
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

/// <summary>Hits of 10 on whoever stands on a tile.</summary>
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

/// <summary>Is never forced to fight hand to hand.</summary>
public sealed class TovrenHalsk_NormalAttackAbility() : ABrem_NormalAttackAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack);

public sealed class ValkyrieStrikeAbility() : AActiveAbility(TargetingOptions.AnyTileTargetingOptions, AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddBondToCaster(EffectType.ValkyrieStrike_Effect, DSL.Target)
        & AddBondToCaster(EffectType.ValkyrieStrike_PendingTarget, DSL.SurroundingTiles(DSL.Target, includeCenter: false)),
        entities);
}

/// <summary>Begins a storm around the caster, which closes in from turn to turn.</summary>
public sealed class ZavrithsFirestormAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.ZavrithsFirestormFirstCircle, DSL.MainTileOfUnits(DSL.Owner), DSL.TurnsUntilEndOfCurrentPlayersNextTurn()), entities);
}
