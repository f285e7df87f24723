namespace KalnMeta;

/// <summary>What an item adds to its bearer.</summary>
public interface IItemStatsFormula;
