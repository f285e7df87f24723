namespace KalnMeta;

/// <summary>How strong a unit is.</summary>
public interface IPowerFormula;
