namespace KalnMeta;

/// <summary>Where the player can improve something.</summary>
public interface IImprovementCalculator;
