namespace KalnBattle;

/// <summary>Marks units whose extra health was already set before the battle.</summary>
public sealed class EnvDefenderHealthBuffAbility(EffectType envDefenderHealthBuff) : KeepBuffed(envDefenderHealthBuff)
{
    protected override TargetsSelector Missing => DSL.UnitsWithoutTrait(base.Missing, UnitTrait.Summon);

    protected override AbilityBehaviour Grant(TargetsSelector unit, AbilityState abilityState) =>
        DSL.AddEffect(envDefenderHealthBuff, AbilityStateReference, null, unit);
}
