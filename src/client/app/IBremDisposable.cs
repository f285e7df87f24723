namespace KalnClient;

/// <summary>An object that the loader disposes of when another scene is loaded.</summary>
public interface IBremDisposable
{
    void Dispose();
}
