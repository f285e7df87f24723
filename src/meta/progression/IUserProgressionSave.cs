namespace KalnMeta;

/// <summary>Writes the saved state. Every change of the state has to be followed by a call with <see cref="UserProgressionSaveType.All"/>.</summary>
public interface IUserProgressionSave
{
    /// <summary>Has the state written at the end of the frame.</summary>
    void Save(UserProgressionSaveType saveType);
    void SaveImmediately(UserProgressionSaveType saveType);

    /// <summary>Writes the state if that was asked for. Has to be called once a frame.</summary>
    void Update();
}
