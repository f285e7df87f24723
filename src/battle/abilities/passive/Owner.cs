namespace KalnBattle;

/// <summary>
/// The same in one line:
/// <code>public sealed class ParryAbility() : OwnerEffect(EffectType.Parry_ReduceHits);</code>
/// </summary>
public abstract class OwnerEffect(EffectType effectType) : AOwnerEffectTriggeredAbility
{
    protected override EffectType GetEffectType() => effectType;
}
