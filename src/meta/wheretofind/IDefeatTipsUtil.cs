namespace KalnMeta;

/// <summary>Advice after a lost battle.</summary>
public interface IDefeatTipsUtil;
