namespace KalnMeta;

/// <summary>Reads and rolls drop tables.</summary>
public interface ILootCalculator;
