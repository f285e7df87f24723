namespace KalnMeta;

/// <summary>How urgent an improvement is. Red: something else has to be done first. Yellow: resources are missing. Green: it can be done now.</summary>
public enum ImprovementLevel { None = 0, Red = 1, Yellow = 2, Green = 3 }
