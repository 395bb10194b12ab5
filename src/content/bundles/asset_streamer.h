#pragma once
// Keeps the objects of a long list (the chapters of a map, the creatures of a carousel) in the scene only while they
// are near the current position. The owner of the list adds a request for each position, sets StartingIndex, and then
// moves the window step by step. Objects are loaded when they enter the window, and destroyed when they leave it;
// unused bundles are unloaded.
//
//   for (const Chapter& chapter : chapters)
//       streamer->AddStreamingRequest({.Index = chapter.number,
//                                      .AssetPath = chapter.path,
//                                      .BundleName = chapter.bundle,
//                                      .RequestCompletedEvent = [this](const auto& e) { Place(e.LoadedInstance); }});
//   streamer->StartingIndex = 3;
//   co_await streamer->Initialise(false);
//   streamer->MoveUpOrderedList();

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/scene.h"
#include "engine/scene/reference.h"

namespace game {

class AssetStreamer;
class AssetStreamingRequest;

struct AssetStreamEventArgs {
    AssetStreamingRequest& StreamingRequest;
    engine::Object* LoadedInstance = nullptr;  // only set for RequestCompletedEvent
    bool AssetAlreadyLoaded = false;
};
using AssetStreamEvent = std::function<void(const AssetStreamEventArgs& e)>;

// What to load for one position of the list.
struct StreamedAsset {
    int Index = 0;  // the list is sorted by this
    std::string AssetPath, BundleName;
    bool IsScene = false;  // false: AssetPath names a template

    engine::Ref<engine::Object> Parent;  // for the copy of a template; unused for scenes
    engine::Vec3 LocalPosition;          // offset from the object's own position
    engine::Quaternion LocalRotation;

    AssetStreamEvent RequestStartedEvent, RequestCompletedEvent, RequestDeletedEvent, StreamedObjectDeletedEvent;
    // Whether to release a template when its copy is destroyed. If not, the code that added the request must do so.
    bool AllowAssetRefHandling = true;
};

class AssetStreamingRequest final : public StreamedAsset, public std::enable_shared_from_this<AssetStreamingRequest> {
public:
    AssetStreamingRequest(StreamedAsset asset, AssetStreamer* owner);

    engine::Ref<engine::Object> InstantiatedObject;  // for a scene: its first root object
    bool IsAssetStreamed = false;
    bool StreamingRequestInUse() const { return IsAssetStreamed || is_busy_; }

    // Loads the object. Completes when it is in the scene, but also if there is no such template or scene, or if the
    // object is deleted meanwhile. Does nothing while another call loads the object, or unloads its scene.
    engine::Async<void> StreamAsync();
    engine::Async<void> DeleteObjectAsync();
    void DeleteRequest();  // deletes the object, and removes the request from the list
    engine::Async<void> ReplaceAssetAsync(std::string newAssetPath, bool streamNewAsset);
    void ChangeIndex(int newIndex);

private:
    engine::Async<void> StreamTemplate(int attempt);
    engine::Async<void> StreamScene(int attempt);
    void Arrive(engine::Object* object);
    void Raise(const AssetStreamEvent& event, engine::Object* object = nullptr, bool was_there = false);

    engine::Ref<AssetStreamer> OwningStreamer;
    engine::Ref<engine::Scene> scene_;
    bool is_busy_ = false;
    int attempt_ = 0;  // a load that completes with an outdated number is discarded
};

class AssetStreamer final : public engine::Component {
public:
    using Request = std::shared_ptr<AssetStreamingRequest>;

    int StartingIndex = 0;
    int WindowSize = 2;  // places on each side of the current one
    int CurrentIndex = 0;
    bool Initialising = false, IsInitialised = false;

    Request AddStreamingRequest(StreamedAsset asset);
    void RemoveAssetStreamingRequest(const AssetStreamingRequest* request);
    const std::vector<Request>& OrderedStreamRequests() const { return requests_; }
    void SortStreamingAssetList();

    // Loads the objects around StartingIndex, and completes when they are there. With `forLooping` the list is a ring:
    // the first object follows the last.
    engine::Routine Initialise(bool forLooping);
    void MoveUpOrderedList();
    void MoveDownOrderedList();
    void MoveUpOrderedListLooped();
    void MoveDownOrderedListLooped();
    engine::Routine CleanUpStreamer();  // deletes all objects and empties the list

    void FreeAssetsSoon() { ResourceCleanupPending = true; }

    void Update() override;
    void OnDestroy() override;

    DESCRIBE(AssetStreamer, base(engine::Component), fields(StartingIndex, WindowSize))

private:
    int Count() const { return int(requests_.size()); }
    int Wrapped(int index) const;
    bool IsAllInWindow() const;
    void CalculateBoundingIndices(bool looped);
    std::vector<int> PlacesAround(bool looped) const;  // in the order of loading
    void StartAt(int index);
    void DeleteAt(int index);
    engine::Routine FreeAssets();

    std::vector<Request> requests_;   // sorted by Index
    int LowIndex = 0, HighIndex = 0;  // first and last position in the window, inclusive
    bool CleanUpInProgress = false;
    bool ResourceCleanupPending = false;
    engine::TaskHandle ResourceCleanupTask;
};

}  // namespace game
