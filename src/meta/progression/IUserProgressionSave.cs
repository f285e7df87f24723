namespace KalnMeta;

/// <summary>Writes the saved state. Whoever changes it asks for a save with <see cref="UserProgressionSaveType.All"/>.</summary>
public interface IUserProgressionSave
{
    /// <summary>Has the state written at the end of the frame.</summary>
    void Save(UserProgressionSaveType saveType);
    void SaveImmediately(UserProgressionSaveType saveType);

    /// <summary>Writes what is to be written, once a frame.</summary>
    void Update();
}
