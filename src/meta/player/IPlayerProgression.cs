namespace KalnMeta;

/// <summary>Name, profile and power level of the player.</summary>
public interface IPlayerProgression;
