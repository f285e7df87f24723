namespace KalnMeta;

/// <summary>The code that brings the account to another device.</summary>
public interface ITransferCodeProgression;
