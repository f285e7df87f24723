namespace KalnMeta;

/// <summary>Refills of stamina for gems.</summary>
public interface IStaminaShopProgression;
