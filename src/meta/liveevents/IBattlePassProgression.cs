namespace KalnMeta;

/// <summary>The battle pass.</summary>
public interface IBattlePassProgression;
