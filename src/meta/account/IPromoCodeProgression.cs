namespace KalnMeta;

/// <summary>Promotion codes.</summary>
public interface IPromoCodeProgression;
