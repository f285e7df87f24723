namespace KalnMeta;

/// <summary>Saved files that tell whether somebody changed them.</summary>
public interface IHashedProgressionSaveLoad;
