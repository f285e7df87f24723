namespace KalnMeta;

/// <summary>What live events change about battles and experience.</summary>
public interface IModifierProgression;
