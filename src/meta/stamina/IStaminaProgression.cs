namespace KalnMeta;

/// <summary>The stamina for campaign battles.</summary>
public interface IStaminaProgression : IAbstractStaminaProgression;
