namespace KalnBattle;

/// <summary>The effects of one battle, built when first asked for.</summary>
public interface IEffectsDatabase
{
    /// <summary>The same object for the same type.</summary>
    IEffect GetEffect(EffectType effectType);
}
