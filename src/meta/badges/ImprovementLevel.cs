namespace KalnMeta;

/// <summary>Red needs something else first, yellow needs resources, green can be done now.</summary>
public enum ImprovementLevel { None = 0, Red = 1, Yellow = 2, Green = 3 }
