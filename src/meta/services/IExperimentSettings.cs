namespace KalnMeta;

/// <summary>Local settings that concern experiments.</summary>
public interface IExperimentSettings
{
    /// <summary>Null if no groups were chosen.</summary>
    ExperimentsOverrides? GetExperimentsOverrides();
}
