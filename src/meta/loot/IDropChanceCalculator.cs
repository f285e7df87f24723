namespace KalnMeta;

/// <summary>How likely a reward is.</summary>
public interface IDropChanceCalculator;
