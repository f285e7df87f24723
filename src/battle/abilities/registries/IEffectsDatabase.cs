namespace KalnBattle;

/// <summary>The effects of one battle, built when they are first needed.</summary>
public interface IEffectsDatabase
{
    /// <summary>The effect of this type, always the same object.</summary>
    IEffect GetEffect(EffectType effectType);
}
