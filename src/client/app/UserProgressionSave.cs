using System.Diagnostics;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Collects all changes of a frame, writes them at once, and tells the screens.</summary>
/// <param name="onWritten">Called before the screens are told.</param>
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
        // After an error it tries again from time to time, because there may be space on the disk by then.
        if (_needsSave || loader.SaveProblem != null && Stopwatch.GetElapsedTime(_lastFailure).TotalSeconds > SecondsBetweenAttempts) Write();
        else if (loader.SaveProblem == null) loader.SaveOthers();
    }

    private void Write()
    {
        QMLogger.LogDebug("Updating user progression data");
        LoadingTimeLogger.BeginLoad("UserProgressionData.Save");
        loader.Save(userProgressionData);
        LoadingTimeLogger.EndLoad("UserProgressionData.Save");
        if (loader.SaveProblem != null) _lastFailure = Stopwatch.GetTimestamp();
        // Changes that the screens make now are written the next time.
        var written = _updateTypes;
        (_updateTypes, _needsSave) = ([], false);
        onWritten?.Invoke();
        GlobalEvents.GameStateUpdatedOncePerFrame(written);
    }
}

/// <summary>Saves nothing.</summary>
public sealed class MockUserProgressionSave : IUserProgressionSave
{
    public void Save(UserProgressionSaveType saveType) { }
    public void SaveImmediately(UserProgressionSaveType saveType) { }
    public void Update() { }
}

/// <summary>Reads and writes files with a checksum, so that damage is noticed.</summary>
/// <param name="folder">The folder, relative to the data folder.</param>
public sealed class HashedProgressionSaveLoad(string folder = "") : IHashedProgressionSaveLoad
{
    public string? LoadAndValidateFile(string fileName, out bool error)
    {
        var content = HashedFileSaveLoad.LoadAndValidateFile(Path.Combine(folder, fileName), out var problem);
        error = problem != HashedFileSaveLoadError.None;
        return content;
    }

    public bool Save(string fileName, string? content) => HashedFileSaveLoad.Save(Path.Combine(folder, fileName), content);
}
