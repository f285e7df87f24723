namespace KalnBattle;

// What units have by nature: effects that they keep from the start.

public sealed class BurnedByLightExtraDmgAbility() : OwnerEffect(EffectType.BurnedByLight_ExtraDmg);
public sealed class MossvorTraitAbility() : OwnerEffect(EffectType.Mossvek_ExtraAttack);
public sealed class CrushingStrikeTraitAbility() : OwnerEffect(EffectType.CrushingStrike);
public sealed class FearOfDeathAbility() : OwnerEffect(EffectType.FearOfDeath_Move);
public sealed class GuardAbility() : OwnerEffect(EffectType.GuardAttack);
public sealed class IronbarkExtraAbilityDmgAbility() : OwnerEffect(EffectType.IronBark_ExtraAbilityDmg);
public sealed class LandMineAbility_AddEffect() : OwnerEffect(EffectType.LandMine_BlockTileMovement);
public sealed class MagicResistanceTraitAbility() : OwnerEffect(EffectType.MagicResistance_ExtraDefense);
public sealed class NightbannerEffectAbility() : OwnerEffect(EffectType.Nightbanner_DamageHealerEffect);
public sealed class NightVisionAbilityAbility() : OwnerEffect(EffectType.NightVision_ExtraDmg);
public sealed class ParthianArrowAbility() : OwnerEffect(EffectType.ParthianArrow_Attack);
public sealed class PowerOfColdAbility() : OwnerEffect(EffectType.PowerOfCold_ExtraDamage);
public sealed class ShellUpAbility() : OwnerEffect(EffectType.ReadyToShellUp);
public sealed class SnappingClawAbility() : OwnerEffect(EffectType.SnappingClaw_ExtraDamage);
public sealed class ElectrifiedAbility() : OwnerEffect(EffectType.Electrified_CounterAttack);
public sealed class MoreTheMerrierAbility() : OwnerEffect(EffectType.TheMoreTheMerrier_ExtraHeal);
public sealed class BirdClawAbility() : OwnerEffect(EffectType.BirdClaw_CounterAttack);
public sealed class SpiderWebExtraDamageAbility() : OwnerEffect(EffectType.SpiderWeb_ExtraDamage);
public sealed class ThornyVinesExtraDamageAbility() : OwnerEffect(EffectType.ThornyVines_ExtraDmg);
public sealed class TerrifyingAbilityAbility() : OwnerEffect(EffectType.Terrifying_ExtraDefense);

/// <summary>Several effects at once.</summary>
public abstract class OwnerEffects(params EffectType[] effects) : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var behaviour = AddToOwner(effects[0]);
        foreach (var effect in effects.AsSpan(1)) behaviour &= AddToOwner(effect);
        return behaviour;
    }
}

public sealed class PolearmAbility() : OwnerEffects(EffectType.Polearm_ZoneOfControl, EffectType.Polearm_AttackBonus);
public sealed class SturdyTraitAbility() : OwnerEffects(EffectType.Sturdy_DefenseBonus);
public sealed class ShiftingSandsAbility() : OwnerEffects(EffectType.ShiftingSands_Effect, EffectType.ShiftingSandsMinimum_Effect);
public sealed class SmellFearAbility() : OwnerEffects(EffectType.SmellFear_Damaged_ExtraDmgEffect, EffectType.SmellFear_Darkness_ExtraDmgEffect);

/// <summary>More of a stat, when and for whom the effect says.</summary>
public abstract class OwnerStatEffect(EffectType effect, StatType stat, AbilityVariableType amount) : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(effect, stat, Variable(amount, abilityState));
}

public sealed class RighteousFuryAbility() : OwnerStatEffect(EffectType.RighteousFury_SurroundedExtraDamage, StatType.Attack, Var.extraDmg);
public sealed class Kaln_FiringPositionAbility() : OwnerStatEffect(EffectType.Kaln_FiringPosition_ExtraDamage, StatType.Attack, Var.dmg);
public sealed class CouchedLanceAbility() : OwnerStatEffect(EffectType.CouchedLance_ExtraDmg, StatType.Attack, Var.extraDmg);
public sealed class MegaShooterMisfireAbility_AddEffect() : OwnerStatEffect(EffectType.MegaShooterMisfire_ExtraDmg, StatType.CriticalDamage, Var.extraDmg);

public sealed class DesertStriderAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.DesertStrider_ExtraMovement, StatType.Movement, Constant(Const.extraMovement));
}

public sealed class WhiteoutAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.Whiteout_ExtraBlockChance, StatType.BlockChance, Variable(Var.blockChance, abilityState))
        & DSL.AddStaticStatModifierEffectToOwner(EffectType.Whiteout_ExtraBlockDamage, StatType.BlockDamage, Variable(Var.blockDmg, abilityState));
}

public sealed class HawkEyeAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.HawkEye_ExtraRange, StatType.Range, Constant(Const.extraRange))
        + DSL.AddStaticStatModifierEffectToOwner(EffectType.HawkEye_ExtraDmg, StatType.Attack, Variable(Var.extraDmg, abilityState));
}

/// <summary>Ties the life of the first in the line of its parents to that of the owner.</summary>
public sealed class LifeBondAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var parent = DSL.Parent(DSL.Owner, root: true);
        return DSL.If(DSL.HasUnit(parent), DSL.AddBondEffect(EffectType.LifeBond_Damage, AbilityStateReference, DSL.Owner, DSL.Owner, parent));
    }
}
