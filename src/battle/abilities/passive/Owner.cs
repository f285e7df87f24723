namespace KalnBattle;

/// <summary>
/// An ability that only gives its owner an effect, declared in one line:
/// <code>public sealed class ParryAbility() : OwnerEffect(EffectType.Parry_ReduceHits);</code>
/// </summary>
public abstract class OwnerEffect(EffectType effectType) : AOwnerEffectTriggeredAbility
{
    protected override EffectType GetEffectType() => effectType;
}
