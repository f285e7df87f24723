namespace KalnMeta;

/// <summary>The battle that is under way, to be reported if the game ends before it does.</summary>
public interface IBattleReconciliationProgression;
