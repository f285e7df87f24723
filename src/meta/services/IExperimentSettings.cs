namespace KalnMeta;

/// <summary>Local settings that concern experiments.</summary>
public interface IExperimentSettings
{
    /// <summary>None where nobody has chosen groups.</summary>
    ExperimentsOverrides? GetExperimentsOverrides();
}
