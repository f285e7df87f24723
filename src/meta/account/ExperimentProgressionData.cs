namespace KalnMeta;

public class ExperimentData
{
    public string? experimentId;
    public int groupIndex;
    public bool acknowledged = true;
}

/// <summary>The groups of experiments into which the server has put the player.</summary>
public class ExperimentProgressionData : ISavedRecord
{
    public List<ExperimentData> experiments = [];

    public void Reset() => experiments.Clear();
}
