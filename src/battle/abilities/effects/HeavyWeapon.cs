namespace KalnBattle;

/// <summary>Gives extra damage in ranged attacks to a unit that has not moved. Teleporting does not count as moving.</summary>
public sealed class HeavyWeapon_ExtraDmgEffect() : BonusEffect(UnitTrait.HeavyWeapon)
{
    protected override EffectBonus? AttackDamage => PercentMore(
        DSL.If(DSL.TriggeringAbilityIs(ActiveAbilityType.MortisRound), DSL.Double(Constant(Const.extraDmgPct)), Constant(Const.extraDmgPct)),
        OwnerAttacksFromAfar & (!DSL.IsOwnersTurn() | DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.TurnFinished)) &
            (DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved) | DSL.HasFlag(DSL.Owner, UnitFlag.Teleported))) with { AbilityOrEffect = EffectType };
}
