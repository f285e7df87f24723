using System.Diagnostics;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Makes one write a frame of however many changes, and tells the screens of them.</summary>
/// <param name="onWritten">Hears of it before the screens do.</param>
public sealed class UserProgressionSave(UserProgressionData userProgressionData, UserProgressionDataLoader loader, Action? onWritten = null) : IUserProgressionSave
{
    private const double SecondsBetweenAttempts = 5;

    private HashSet<UserProgressionSaveType> _updateTypes = [];
    private bool _needsSave;
    private long _lastFailure;

    public void Save(UserProgressionSaveType saveType)
    {
        _needsSave = true;
        _updateTypes.Add(saveType);
        GlobalEvents.GameStateUpdatedEveryTime(_updateTypes);
    }

    public void SaveImmediately(UserProgressionSaveType saveType)
    {
        _updateTypes.Add(saveType);
        Write();
    }

    public void Update()
    {
        // A full disk may have room again.
        if (_needsSave || loader.SaveProblem != null && Stopwatch.GetElapsedTime(_lastFailure).TotalSeconds > SecondsBetweenAttempts) Write();
    }

    private void Write()
    {
        QMLogger.LogDebug("Updating user progression data");
        LoadingTimeLogger.BeginLoad("UserProgressionData.Save");
        loader.Save(userProgressionData);
        LoadingTimeLogger.EndLoad("UserProgressionData.Save");
        if (loader.SaveProblem != null) _lastFailure = Stopwatch.GetTimestamp();
        // What screens change when they hear of it is written next.
        var written = _updateTypes;
        (_updateTypes, _needsSave) = ([], false);
        onWritten?.Invoke();
        GlobalEvents.GameStateUpdatedOncePerFrame(written);
    }
}

/// <summary>Keeps nothing.</summary>
public sealed class MockUserProgressionSave : IUserProgressionSave
{
    public void Save(UserProgressionSaveType saveType) { }
    public void SaveImmediately(UserProgressionSaveType saveType) { }
    public void Update() { }
}

/// <summary>Files whose damage must be noticed.</summary>
/// <param name="folder">Relative to the data folder.</param>
public sealed class HashedProgressionSaveLoad(string folder = "") : IHashedProgressionSaveLoad
{
    public string? LoadAndValidateFile(string fileName, out bool error)
    {
        var content = HashedFileSaveLoad.LoadAndValidateFile(Path.Combine(folder, fileName), out var problem);
        error = problem != HashedFileSaveLoadError.None;
        return content;
    }

    public void Save(string fileName, string? content) => HashedFileSaveLoad.Save(Path.Combine(folder, fileName), content);
}
