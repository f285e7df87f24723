namespace KalnCore;

/// <summary>A running total over segments of different sizes, as progress bars show it.</summary>
public class MultiLevelProgressionModel
{
    private readonly List<Level> _levels = [];

    public MultiLevelProgressionModel(List<int> levels)
    {
        int start = 0;
        foreach (int size in levels)
        {
            _levels.Add(new(start, size));
            start += size;
        }
    }

    public int GetTotalSize() => _levels.Count == 0 ? 0 : _levels[^1].start + _levels[^1].size;

    public int GetLevel(CurrentProgression currentProgression) => currentProgression.level;

    public int GetLevelSize(CurrentProgression currentProgression) =>
        currentProgression.level < _levels.Count ? _levels[currentProgression.level].size : 0;

    public int GetLevelStart(CurrentProgression currentProgression) =>
        currentProgression.level < _levels.Count ? _levels[currentProgression.level].start : 0;

    public int GetTotalProgress(CurrentProgression currentProgression) => GetLevelStart(currentProgression) + currentProgression.progressOnLevel;

    public bool IsFinished(CurrentProgression progression) =>
        progression.level == _levels.Count - 1 && progression.progressOnLevel == _levels[progression.level].size;

    /// <param name="totalProgression">The total. It may lie outside the segments, and is not clamped.</param>
    /// <param name="includeLevelUp">Whether a total on the border of two segments is the start of the later one. Otherwise it is the end of the earlier one.</param>
    public CurrentProgression GetCurrentProgression(int totalProgression, bool includeLevelUp)
    {
        int reached = includeLevelUp ? totalProgression : totalProgression - 1;
        int level = 0;
        while (level < _levels.Count - 1 && _levels[level + 1].start <= reached) level++;
        return new() { progressOnLevel = totalProgression - _levels[level].start, level = level };
    }

    private readonly record struct Level(int start, int size);
}

/// <summary>A position within a <see cref="MultiLevelProgressionModel"/>.</summary>
public struct CurrentProgression
{
    public int progressOnLevel;

    /// <summary>The index of the segment, from 0.</summary>
    public int level;

    public override readonly string ToString() => $"{nameof(progressOnLevel)}: {progressOnLevel}, {nameof(level)}: {level}";
}
