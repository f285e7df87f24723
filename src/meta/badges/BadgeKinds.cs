/*
 * Numbers the badge levels from None, the enum's default, up to Green.
 */
namespace KalnMeta;

public enum ImprovementLevel { None = 0, Red = 1, Yellow = 2, Green = 3 }
